using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// What drivers tell the car. Each step uses what was written since the step before; without word it drives flat out.
public sealed partial class CarController_V2
{
    const float defaultAcceleratorInput = 1f, defaultBrakeInput = 0f;
    const float brakeThreshold = 0.01f;

    bool driveInputsWrittenThisStep, handlingBiasDriven;

    /// <summary>-1 is full left, 1 full right.</summary>
    public float SteeringInput { get; private set; }
    public float AcceleratorInput { get; private set; }

    /// <summary>The accelerator as the driver asked for it; braking and coasting leave it alone.</summary>
    public float AcceleratorCommand { get; private set; }
    public float BrakeInput { get; private set; }

    /// <summary>The driver's wish: -1 grip, 1 slide.</summary>
    public float HandlingBias { get; private set; }
    public float SlideCommitInput { get; private set; }
    public float TargetSpeed { get; private set; }
    public bool ControlsFrozen { get; private set; }

    /// <summary>The speed that the driver asks for. How fast the car goes is <see cref="ActualSpeed"/>.</summary>
    public float Speed
    {
        get => TargetSpeed;
        set => SetTargetSpeed(value);
    }

    public void SetSteeringInput(float normalizedInput) => SteeringInput = ClampSigned(normalizedInput);

    public void SetSlideCommit(float normalizedInput) => SlideCommitInput = Clamp01(normalizedInput);

    public void SetTargetSpeed(float metresPerSecond) => TargetSpeed = MathF.Max(metresPerSecond, 0f);

    public void SetAcceleratorInput(float normalizedInput) => SetDriveInputs(normalizedInput, BrakeInput);

    public void SetAcceleratorInput(float normalizedInput, float command) => SetDriveInputs(normalizedInput, BrakeInput, command);

    public void SetBrakeInput(float normalizedInput) => SetDriveInputs(AcceleratorInput, normalizedInput, AcceleratorCommand);

    public void SetDriveInputs(float accelerator, float brake) => SetDriveInputs(accelerator, brake, accelerator);

    public void SetDriveInputs(float accelerator, float brake, float acceleratorCommand)
    {
        AcceleratorInput = Clamp01(accelerator);
        BrakeInput = Clamp01(brake);
        AcceleratorCommand = Clamp01(acceleratorCommand);
        driveInputsWrittenThisStep = true;
    }

    public void SetHandlingBias(float normalizedInput)
    {
        HandlingBias = ClampSigned(normalizedInput);
        handlingBiasDriven = true;
    }

    /// <summary>Holds the car where it stands, or lets it go. Let go from the grid with its revs up, it launches.</summary>
    public void SetFrozen(bool isFrozen)
    {
        if (!this.IsAlive()) return;
        if (isFrozen) Freeze();
        else Release();
    }

    /// <summary>Returns the inputs and everything that the handling remembers to the state of a car that has not yet moved.</summary>
    public void ResetControlTargets()
    {
        TargetSpeed = GetGearTopSpeed(GearCount);
        AcceleratorInput = AcceleratorCommand = 1f;
        SteeringInput = SlideCommitInput = HandlingBias = BrakeInput = Slipstream01 = 0f;
        handlingBiasDriven = driveInputsWrittenThisStep = false;
        wallAvoidanceCorrection = wallAvoidanceThreat = 0f;
        ResetPerformanceState();
        ResetGearbox();
        revs.Idle();
        ResetSteering();
        ResetCornerControl();
        ResetNitroRedirect();
        ResetCollisionHeadingHold();
    }

    void TakeInputs()
    {
        if (!driveInputsWrittenThisStep) SetDriveInputs(defaultAcceleratorInput, defaultBrakeInput);
        if (ControlsFrozen) WriteHeldInputs();
        if (BrakeInput > brakeThreshold) AcceleratorInput = 0f;
        driveInputsWrittenThisStep = GearWrittenThisStep = false;
    }

    void WriteHeldInputs()
    {
        SetSteeringInput(0f);
        SetDriveInputs(0f, 1f);
    }

    void Freeze()
    {
        ControlsFrozen = true;
        Nitro.SetCleanDriving(false);
        ResetBumpStopStateForRelease();
        if (Rigidbody != null) carRigidbody.Frozen = FrozenAxes.All;
        if (IsSimulated) carRigidbody.Velocity = carRigidbody.AngularVelocity = Vector3.Zero;
        WriteHeldInputs();
    }

    void Release()
    {
        EndScriptedPose();
        if (ControlsFrozen)
        {
            TryBeginLaunch();
            ResetBumpStopStateForRelease();
        }
        ControlsFrozen = false;
        if (Rigidbody == null) return;
        MakeBodyDynamic();
        carRigidbody.Frozen = FrozenAxes.None;
    }
}
