namespace Vantor.Places;

/// <summary>A place that lies dark until its lamps come on, one kind after another. Each flickers first, as tubes do.</summary>
public static class LampsComingOn
{
    public const float Seconds = 1.3f;

    const float CoolAt = 0.45f, WarmAt = 0.85f, AccentAt = 1.05f, FirstFlash = 0.07f, Gap = 0.16f, LeastFill = 0.3f;

    static readonly ShaderId DarkId = "_PlaceDark";

    static LampsComingOn() => GameLoop.Resetting += Finish;

    /// <summary>When the lamps over the car burn.</summary>
    public static float CarLitAt => CoolAt + Gap;

    public static void Show(float seconds)
    {
        float cool = Darkness(seconds - CoolAt), warm = Darkness(seconds - WarmAt), accent = Darkness(seconds - AccentAt);
        Shader.Globals.Set(DarkId, new Vector4((1f - LeastFill) * (cool + warm) * 0.5f, warm, cool, accent));
    }

    public static void Finish() => Shader.Globals.Set(DarkId, Vector4.Zero);

    static float Darkness(float sinceSwitched) => sinceSwitched switch
    {
        < 0f => 1f,
        < FirstFlash => 0.2f,
        < Gap => 0.85f,
        _ => 0f,
    };
}
