namespace Vantor.Car.Preview;

/// <summary>Makes all car paint mirror a stage in place of the open road. Whoever binds a stage clears or restores it afterwards.</summary>
public static class StageReflections
{
    public const string VehicleStageKeyword = "_VEHICLE_STAGE";

    const float PanoramaTurnSign = -1f;

    /// <param name="FloorY">The world height that the cars stand on; their light falls off towards it.</param>
    public readonly record struct State(bool Enabled, Texture Sky, Texture Ground, float YawDegrees, float Intensity, float FloorY = 0f);

    static readonly ShaderId EnabledId = "_VantorStageReflection", IntensityId = "_VantorStageReflectionIntensity";
    static readonly ShaderId SkyCubeId = "_VantorStageSkyCube", GroundCubeId = "_VantorStageGroundCube";
    static readonly ShaderId SkyYawId = "_VantorStageSkyYaw", FloorId = "_VantorStageFloor";

    static State current;
    static float glide;

    static StageReflections() => GameLoop.Resetting += () => (current, glide) = (default, 0f);

    public static bool Active => current.Enabled;

    public static bool Bind(Texture? sky, Texture? ground, float yawDegrees, float intensity)
    {
        Apply(sky.IsAlive() && ground.IsAlive() ? new State(true, sky, ground, yawDegrees, intensity) : default);
        return Active;
    }

    /// <summary>A look turns the car and not its lot, so the reflections stay unturned too.</summary>
    public static bool Bind(UsedStageLook look, float intensity) => look.IsSet
        ? Bind(UsedCarStageLibrary.SkyReflection(look), UsedCarStageLibrary.GroundReflection(look), 0f, intensity)
        : Bind(null, null, 0f, intensity);

    public static bool BindDealer(float intensity)
    {
        Texture? hall = UsedCarStageLibrary.DealerReflection();
        return Bind(hall, hall, 0f, intensity);
    }

    /// <summary>For cars that do not stand at height 0. It lasts until the next stage is bound.</summary>
    public static void SetFloor(float worldY) => Apply(current with { FloorY = worldY });

    /// <summary>Moves the bands of light that lie across roofs, bonnets and panes.</summary>
    public static void Glide(float metres)
    {
        if (glide == metres) return;
        glide = metres;
        if (current.Enabled) ApplyTurn();
    }

    public static void Clear() => Apply(default);

    public static State Capture() => current;

    public static void Restore(State state) => Apply(state);

    static void Apply(State state)
    {
        current = state;
        Shader.Globals.Set(EnabledId, state.Enabled ? 1f : 0f);
        Shader.SetGlobalKeyword(VehicleStageKeyword, state.Enabled);
        if (!state.Enabled) return;
        Shader.Globals.Set(SkyCubeId, state.Sky);
        Shader.Globals.Set(GroundCubeId, state.Ground);
        ApplyTurn();
        Shader.Globals.Set(IntensityId, state.Intensity);
        Shader.Globals.Set(FloorId, state.FloorY);
    }

    static void ApplyTurn()
    {
        var (sin, cos) = MathF.SinCos(current.YawDegrees * PanoramaTurnSign * Maths.Deg2Rad);
        Shader.Globals.Set(SkyYawId, new Vector4(cos, sin, glide, 0f));
    }
}
