/*
 * Keeps the description of the fitted parts that the voice plays, and the forced-induction profile
 * that the boost gauge reads. The setters only change these fields; Feed passes the parts on while
 * a voice exists, and TryCreateCore uses them to make one. A profile, a preset or a bare kind of
 * induction goes through Take, which updates the profile and the parts together. A detailed
 * profile has precedence over what a preset would resolve.
 */
using Vantor.Car.Look;
using static Vantor.Audio.SoundCoreNative;

namespace Vantor.Audio;

// What is fitted to the engine. The voice hears of a change in the next frame.
public sealed partial class ProceduralEngineAudio
{
    [Authored] public EngineVariant engineVariant;
    [Authored] public MufflerVariant mufflerVariant;
    [Authored] TurboAudioArchitecture turboArchitecture;

    CarParts _coreParts = SoundCoreNative.FactoryParts;
    ExhaustTipSet? _fittedTips;
    CarDefinition _soundCoreDefinition;
    bool _coreInductionKnown, _hasDetailedFiProfile;

    /// <summary>
    /// Gives the boost gauge a profile to read before one has been set.
    /// </summary>
    ForcedInductionAudioProfile _forcedInduction = new()
    {
        induction = CarInductionType.NaturallyAspirated, turboSize = 0.4f, turboResponse = 0.7f, boost = 0.5f, chargeVolume = 0.4f,
    };

    public CarParts Parts => _coreParts;

    /// <summary>
    /// The definition applied to the live car comes first; the stored one, taken over in
    /// CopySoundCoreSetup, serves when there is none.
    /// </summary>
    CarDefinition Definition => carV2.OrNull()?.AppliedDefinition ?? _soundCoreDefinition;
    CarInductionType InferredInduction => VehicleTraitResolver.InferInduction(engineVariant);

    public void ApplyPreset(EngineAudioSettings preset)
    {
        if (preset == null) return;
        SetMuffler(preset.mufflerVariant);
        (turboArchitecture, engineVariant) = (preset.turboArchitecture, preset.engineVariant);
        // Variant and architecture must be set by now, because the inferred kind and the resolver
        // depend on them.
        if (!_hasDetailedFiProfile) ResolveStandalone(InferredInduction);
    }

    public void SetMuffler(MufflerVariant variant)
    {
        mufflerVariant = variant;
        // SportCatBack and RaceExhaust both end up as MufflerRace.
        _coreParts.muffler = variant switch
        {
            MufflerVariant.Stock => MufflerStock,
            MufflerVariant.StraightPipe => MufflerStraight,
            _ => MufflerRace,
        };
        _fittedTips.OrNull()?.ShowMuffler(variant);
    }

    public void SetExhaustTip(ExhaustTipSet? tips)
    {
        SoundCoreTips.Fit(tips, ref _coreParts);
        _fittedTips = tips;
        // New tips are shown the muffler that is already fitted, so the two setters can be called
        // in either order.
        _fittedTips.OrNull()?.ShowMuffler(mufflerVariant);
    }

    public void SetForcedInductionProfile(ForcedInductionAudioProfile profile)
    {
        _hasDetailedFiProfile = true;
        Take(profile);
    }

    /// <summary>For a car of which only the kind of induction is known. A detailed profile of that kind is kept.</summary>
    public void SetForcedInductionState(CarInductionType type)
    {
        if (_hasDetailedFiProfile && _forcedInduction.induction == type) return;
        // The kind has changed, so the detailed profile no longer holds and a later preset may
        // resolve the induction again.
        _hasDetailedFiProfile = false;
        ResolveStandalone(type);
    }

    public void SetSoundCoreBuild(int completedStage, InductionPath enginePath, int engineLevel, int drivetrainLevel)
    {
        _coreParts.stage = Math.Clamp(completedStage, 0, CarUpgradePlan.MaxStageIndex);
        // Only the natural path changes the intake: levels below 2 keep the factory one, 2 and 3
        // get the open filter, and 4 upwards IntakeItb.
        _coreParts.intake = enginePath != InductionPath.Natural || engineLevel < 2 ? IntakeFactory
            : engineLevel < 4 ? IntakeOpenFilter : IntakeItb;
        _coreParts.gearbox = drivetrainLevel > 3 ? GearboxStraightCut : GearboxHelical;
    }

    /// <summary>Makes the copy of a car sound like its original.</summary>
    public void CopySoundCoreSetup(ProceduralEngineAudio other)
    {
        if (other == null) return;
        (_soundCoreDefinition, _coreParts) = (other.Definition, other._coreParts);
        (_forcedInduction, _coreInductionKnown) = (other._forcedInduction, other._coreInductionKnown);
    }

    /// <summary>
    /// Changes what the gauge reads and leaves the fitted parts alone.
    /// </summary>
    public void CacheForcedInduction(ForcedInductionAudioProfile profile) => _forcedInduction = profile;

    public void ApplyCoreInduction(CarInductionType induction, bool flutter, TurboAudioArchitecture architecture)
    {
        // The layout is the architecture's number less one, so the order of that enum matters
        // here.
        _coreParts.layout = induction == CarInductionType.Turbocharged ? (int)architecture - 1 : LayoutAuto;
        _coreParts.induction = induction switch
        {
            CarInductionType.Supercharged => PartSupercharger,
            CarInductionType.Turbocharged => flutter ? PartTurboFlutter : PartTurboBov,
            _ => PartNatural,
        };
        // From now on TryCreateCore no longer puts the inferred induction in its place.
        _coreInductionKnown = true;
    }

    void ResolveStandalone(CarInductionType type) =>
        Take(ForcedInductionAudioResolver.ResolveStandalone(engineVariant, type, turboArchitecture));

    void Take(ForcedInductionAudioProfile profile)
    {
        CacheForcedInduction(profile);
        // Auto is replaced by the variant's kind for the fitted part only; the cached profile
        // stays as it was given.
        CarInductionType induction = profile.induction == CarInductionType.Auto ? InferredInduction : profile.induction;
        ApplyCoreInduction(induction, profile.stuTuTuEnabled, profile.turboArchitecture);
    }
}
