const words = (list: string): ReadonlySet<string> => new Set(list.split(/\s+/));

/** What the word list lacks: names of this town and its apps, and what people text. */
export const ALSO_PLAIN = words(
  `zoi ruza nimbla velladm orradm wyd hbu ily tysm ngl tmrw thnx bday heyy kimchi tiktok`,
);

/** Nobody who mistypes "suceed" or "frappe" wants to be shown one of these. Typed on purpose, they are right. */
export const NEVER_OFFERED = words(
  `anal anus arse arsehole arseholes arses ass asses asshole assholes bastard bastards bitch bitches bitching
  bitchy blowjob blowjobs bollocks boob boobies boobs chink chinks clit clitoris clits cock cocks cocksucker
  cocksuckers cum cumming cums cunt cunts dick dickhead dicks dildo dildos ejaculate ejaculated ejaculates
  ejaculation erection erections fagot fuck fucked fucker fuckers fuckhead fuckheads fuckin fucking fucks
  genital genitals hooker hookers horny incest masturbate masturbated masturbates masturbating masturbation
  milf milfs molest molested molester molesters motherfucker motherfuckers motherfucking nazi nazis negro
  negroes nipple nipples orgasm orgasms orgy paedophile pedophile pedophiles penis penises piss pissed pisser
  pisses pissing porn porno prick pricks prostitute prostitutes pubes pussies pussy rape raped raper rapes
  raping rapist rapists scrotum semen shit shithead shitheads shits shitting shitty slut sluts slutty sperm
  testicles tit tits titties titty turd turds twat twats vagina vaginal vaginas wank wanked wanker wankers
  wanking whore whores whoring`,
);
