const words = (list: string): ReadonlySet<string> => new Set(list.split(/\s+/));

/** What the word list lacks: names of this town and its apps, and what people text. */
export const ALSO_PLAIN = words(
  `zoi ruza nimbla velladm orradm wyd hbu ily tysm ngl tmrw thnx bday heyy kimchi tiktok`,
);

/** Nobody who mistypes "suceed" or "frappe" wants to be shown one of these. Typed on purpose, they are right. */
export const NEVER_OFFERED = words(
  `anal anus arse arsehole arses ass asses asshole assholes bastard bastards bitch bitches bitching bitchy
  blowjob blowjobs bollocks boob boobies boobs chink chinks clit clitoris cock cocks cocksucker cum cumming cums
  cunt cunts dick dickhead dicks dildo dildos erection erections fuck fucked fucker fuckers fuckin fucking fucks
  genital genitals horny incest masturbate masturbating masturbation milf milfs molest molested motherfucker
  motherfuckers motherfucking nazi nazis nipple nipples orgasm orgasms orgy paedophile pedophile pedophiles penis
  penises piss pissed pisses pissing porn porno prick pricks pubes pussies pussy rape raped raper rapes raping
  rapist rapists scrotum semen shit shits shitting shitty slut sluts slutty sperm testicles tits titties titty
  turd turds twat twats vagina vaginal vaginas wank wanker wankers wanking whore whores`,
);
