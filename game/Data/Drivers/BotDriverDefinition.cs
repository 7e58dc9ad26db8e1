/*
 * Holds one opponent's identity, car, look and temper in plain fields, with properties that add
 * fallbacks, translation and parsing. ResolveVisualCustomization builds the finished look by
 * laying the driver's own paint, extras and plates over the inherited look, unless the driver is
 * generated, when the ready-made look is returned instead. For authoring, WriteToGarageStore
 * copies the look into the garage store, ReadFromGarageStore brings the edited look back into the
 * fields, and SaveGarageAuthoringChange asks for the definition to be written out.
 */
namespace Vantor.Data;

/// <summary>The kind of fight that a driver tends to put up.</summary>
public enum BotRaceArc { Auto, Steady, FastStarter, LatePusher, PressureBreaker, ComebackDriver, FrontRunner, Unstable }

/// <summary>An opponent: who they are, what they drive, how it looks and how they drive it.</summary>
public sealed partial class BotDriverDefinition : AuthoredCarLook, IIdentified
{
    public string id = "";
    public string displayName = "";
    public string bio = "";
    public Sprite portrait;
    public bool carFinalized;    // approved: the authoring tools leave it alone
    public CarDefinition preferredCar;

    public string paintShiftColorId = "";
    public string frontPlatePose = "", rearPlatePose = "";
    public string plateText = "";
    public bool plateHideKana;
    public BotCarExtras extras = new();

    // Temper and drift skill, from 0 to 1.
    public float aggression = 0.5f;
    public float defending = 0.5f;
    public float driftFlamboyance = 0.5f;    // style only, never pace
    public float zoneAccuracy = 0.5f;
    public float driftQuality = 0.5f;
    public float transferQuality = 0.5f;

    public float scoreSkill = 1;    // scales their drift points
    public BotRaceArc raceArc;
    public int seed = 1;    // the same driver on the same track drives the same race

    /// <summary>
    /// This hides the inherited Id rather than overriding it, so code holding the driver as its
    /// base class gets the base's Id. A blank id falls back to Name.
    /// </summary>
    public new string Id => id.OrIfEmpty(Name);
    public string DisplayName => ContentLocalization.Field(this, "botdriver", "displayName", displayName.OrIfEmpty(Name));
    public string Bio => ContentLocalization.Field(this, "botdriver", "bio", bio);
    /// <summary>
    /// The three skills count equally: 0.3, 0.6 and 0.9 give 0.6.
    /// </summary>
    public float DriftSkill => (zoneAccuracy + driftQuality + transferQuality) / 3;
    public override string FabricationState => IsGenerated ? "" : base.FabricationState;
    /// <summary>
    /// ConfigureGeneratedRuntime blanks bodyState, so a generated rival's body shape comes from the
    /// car's own arch widening.
    /// </summary>
    public override string BodyState => IsGenerated ? Car.ArchWidening.ShapeName : base.BodyState;
    /// <summary>
    /// A null is replaced and kept in the field, so changes made through this property are not
    /// lost.
    /// </summary>
    public BotCarExtras Extras => extras ??= new();
    public LicensePlatePose FrontPlatePose => LicensePlatePose.Parse(frontPlatePose);

    public string PaintPresetId => paintPresetId;
    public string PaintColorId => paintColorId;
    public WheelDefinition? Wheel => wheel;
    public string RimFinishId => rimFinishId;
    public string RimColorId => rimColorId;
    public Sprite Portrait => portrait;
    public bool CarFinalized => carFinalized;
    public CarDefinition PreferredCar => preferredCar;
    public string PaintShiftColorId => paintShiftColorId;
    public float Aggression => aggression;
    public float Defending => defending;
    public float DriftFlamboyance => driftFlamboyance;
    public float ZoneAccuracy => zoneAccuracy;
    public float DriftQuality => driftQuality;
    public float TransferQuality => transferQuality;
    public float ScoreSkill => scoreSkill;
    public BotRaceArc RaceArc => raceArc;
    public int Seed => seed;

    /// <summary>
    /// The shift colour comes from the driver's own field and is laid over the paint, since PaintOn
    /// is inherited and the field is declared here.
    /// </summary>
    public PaintPreset ResolvePaintPreset(CarDefinition car) =>
        PaintOn(car).WithShiftColor(PaintColorCatalog.ResolveShift(paintShiftColorId));

    public StanceSettings ResolveStance() => Stance;

    public ExhaustFinish ResolveExhaustFinish(CarDefinition car) => Extras.ResolveExhaustFinish(ResolveExhaust(car));

    public CarVisualCustomization ResolveVisualCustomization(CarDefinition car)
    {
        // The generated look was made for the sheet's car, and the car passed in plays no part in
        // it.
        if (IsGenerated) return generatedVisual;
        var look = LookOn(car);
        string plate = LicensePlateText.Clean(plateText, plateHideKana);
        // What is not named here, such as the stance, stays as LookOn gave it. The rim lip depends
        // on the finish in that look, so the look has to be resolved first.
        return look with
        {
            PaintPreset = ResolvePaintPreset(car),
            Hangers = Extras.Hangers,
            LightWeave = Extras.LightWeave,
            RimLip = Extras.ResolveRimLip(look.RimFinish),
            LicensePlate = new(plate, plateHideKana, FrontPlatePose, LicensePlatePose.Parse(rearPlatePose)),
        };
    }

    /// <summary>
    /// Opens no store scope, so the look lands wherever the caller has the garage store pointing.
    /// Without a preferred car nothing is written.
    /// </summary>
    public void WriteToGarageStore()
    {
        if (preferredCar == null) return;
        WriteLook(preferredCar);
        GarageCustomizationStore.SetPaintShiftColor(preferredCar, paintShiftColorId);
        Extras.WriteToGarageStore(preferredCar, ResolveExhaust(preferredCar));
    }

    /// <summary>
    /// Reads the look kept for the given car but leaves preferredCar alone; SetGarageCar changes
    /// that.
    /// </summary>
    public void ReadFromGarageStore(CarDefinition car)
    {
        if (car == null) return;
        ReadLook(car);
        // The field is kept non-null, with an empty id when the stored paint has no shift colour.
        paintShiftColorId = GarageCustomizationStore.GetPaintPreset(car).ShiftColorId ?? "";
        Extras.ReadFromGarageStore(car);
    }

    public void SetGarageCar(CarDefinition car) => preferredCar = car;

    /// <summary>
    /// This raises AuthoringAssetSave.Requested, so the change stays in memory if nobody listens.
    /// </summary>
    public void SaveGarageAuthoringChange() => AuthoringAssetSave.Save(this);
}
