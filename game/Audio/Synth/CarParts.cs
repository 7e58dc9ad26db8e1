namespace Vantor.Audio.Synth;

public enum Induction { Natural, TurboFlutter, TurboBlowOff, Supercharger }
public enum TurboLayout { Auto = -1, Single, TwinParallel, TwinSequential, TwinScroll }
public enum Muffler { Stock, Race, Straight }
public enum Afterfire { Off, Mild, Crackle, Bangs }
public enum GearCut { Helical, Straight }
public enum IntakeKind { Factory = -1, Airbox, OpenFilter, Itb }
public enum TipShape { Round, Slash, Oval, Heart }

/// <summary>What is fitted to a car. Immutable, so that it can be handed to the audio thread in one word.</summary>
public sealed record CarParts(
    Induction Induction = Induction.Natural, TurboLayout Layout = TurboLayout.Auto, int Stage = 0, Muffler Muffler = Muffler.Stock,
    Afterfire Afterfire = Afterfire.Mild, GearCut Gearbox = GearCut.Helical, IntakeKind Intake = IntakeKind.Factory,
    int TipMm = 0, int TipCount = 0, TipShape TipShape = TipShape.Round, int TipLengthMm = 0)
{
    public bool HasTurbo => Induction is Induction.TurboFlutter or Induction.TurboBlowOff;
}
