namespace Vantor.Localization.Shaping;

/// <summary>Unicode's kinds of character, by their short names.</summary>
public enum GeneralCategory : byte
{
    Lu, Ll, Lt, Lm, Lo, Mn, Mc, Me, Nd, Nl, No, Pc, Pd, Ps, Pe, Pi, Pf, Po, Sm, Sc, Sk, So, Zs, Zl, Zp, Cc, Cf, Cs, Co, Cn,
}

/// <summary>How wide a character is set among ideographs.</summary>
public enum EastAsianWidth : byte
{
    N, A, H, W, F, Na,
}
