using Vantor.Audio;

namespace Vantor.Data;

public enum PlateKind { Standard, Small, Kei, Business }

/// <summary>A model's place on the used market, by rarity, looks and fame; never by speed.</summary>
public enum MarketBand { Unset, Ordinary, Desirable, Collector }

public enum DrivetrainLayout { RWD, FWD, AWD }

/// <summary>How an engine breathes. Auto takes it from the engine's voice.</summary>
public enum CarInductionType { Auto, NaturallyAspirated, Turbocharged, Supercharged }

/// <summary>One car model as it left the factory: its name, parts, price, engine and gearbox.</summary>
public sealed partial class CarDefinition : Asset, IIdentified
{
    public string displayName = "";
    public string badgeSpec = "";    // the code on the boot lid
    public string templatePath = "";
    public WheelDefinition stockWheel;
    public WheelDefinition dealerWheel;    // what a new one is delivered on; none: the stock wheel
    public bool keepAuthoredWheels;    // work vehicles never take other rims
    public bool dualRearTires;
    public Vector2 tireProfileScale = Vector2.One;    // sidewall height, front and rear
    public ExhaustDefinition stockExhaust;
    public SpoilerDefinition stockSpoiler;
    public string factoryWingId = "";    // listed first in the shop, never fitted by default
    public PlateKind plateKind;
    public Sprite previewImage;
    public EngineAudioSettings engineAudio = new();
    public string stockPaintPresetId = "";
    public string stockPaintColorId = "";
    public MarketBand marketBand;
    public int dealerPrice;    // Silver

    public DrivetrainLayout drivetrain;
    public CarInductionType induction;
    public float enginePowerHp;
    public float peakTorqueNm;
    public float redlineRpm;
    public float weightKg;
    public int gearCount;
    public float gripBalance = 0.5f;    // for spec sheets only: 0 understeers, 1 oversteers

    public float[] gearRatios = [3.587f, 2.022f, 1.384f, 1f, 0.861f];
    public float finalDriveRatio = 4.3f;
    public float drivenWheelRadiusM = 0.29f;
    public float idleRpm = 850;
    public float peakTorqueRpm = 4800;
    public float upshiftRpm = 7400;
    public float shiftDuration = 0.16f;    // seconds
    public float idleTorqueFactor = 0.55f;    // shares of the peak torque
    public float redlineTorqueFactor = 0.65f;
    public float stockTopSpeedShare;    // of the geared top speed, before any upgrade; 0: as the whole roster
    public VehiclePerformanceProfile performance = new();

    public bool hasHighCam;    // a docile cam below the engage speed, and a hit when the other comes in
    public float highCamEngageRpm = 5800;
    public float lowCamTorqueFactor = 0.82f;

    public new string Id => Name;
    public string DisplayName => ContentLocalization.Field(this, "car", "displayName", displayName);
    public PlateKind Plate => plateKind;
    public PaintPreset StockPaint => PaintPresetCatalog.GetById(stockPaintPresetId);
    public PaintColor StockPaintColor => PaintColorCatalog.Resolve(StockPaint.Id, stockPaintColorId);
    public VehiclePerformanceProfile Performance => performance ??= new();

    public string BadgeSpec => badgeSpec;
    public string TemplatePath => templatePath;
    public WheelDefinition StockWheel => stockWheel;
    public WheelDefinition DealerWheel => dealerWheel;
    public bool KeepAuthoredWheels => keepAuthoredWheels;
    public bool DualRearTires => dualRearTires;
    public ExhaustDefinition StockExhaust => stockExhaust;
    public SpoilerDefinition StockSpoiler => stockSpoiler;
    public string FactoryWingId => factoryWingId;
    public Sprite PreviewImage => previewImage;
    public EngineAudioSettings EngineAudio => engineAudio;
    public MarketBand MarketBand => marketBand;
    public int DealerPrice => dealerPrice;
    public DrivetrainLayout Drivetrain => drivetrain;
    public CarInductionType Induction => induction;
    public float EnginePowerHp => enginePowerHp;
    public float PeakTorqueNm => peakTorqueNm;
    public float RedlineRpm => redlineRpm;
    public float WeightKg => weightKg;
    public int GearCount => gearCount;
    public float GripBalance => gripBalance;
    public float[] GearRatios => gearRatios;
    public float FinalDriveRatio => finalDriveRatio;
    public float DrivenWheelRadiusM => drivenWheelRadiusM;
    public float IdleRpm => idleRpm;
    public float PeakTorqueRpm => peakTorqueRpm;
    public float UpshiftRpm => upshiftRpm;
    public float ShiftDuration => shiftDuration;
    public float IdleTorqueFactor => idleTorqueFactor;
    public float RedlineTorqueFactor => redlineTorqueFactor;
    public float StockTopSpeedShare => stockTopSpeedShare;
    public bool HasHighCam => hasHighCam;
    public float HighCamEngageRpm => highCamEngageRpm;
    public float LowCamTorqueFactor => lowCamTorqueFactor;

    public float TireProfileScaleFor(bool front) => (front ? tireProfileScale.X : tireProfileScale.Y) is > 0 and var scale ? scale : 1;
}
