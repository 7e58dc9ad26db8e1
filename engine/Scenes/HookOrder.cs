namespace Vantor.Engine;

/// <summary>The usual values of <see cref="Component.Order"/>: what reads a thing comes after what moves it, or it lags a frame.</summary>
public static class HookOrder
{
    public const int Input = -10;
    public const int Default = 0;
    public const int Presentation = 100;
    public const int Cameras = 200;
    public const int AfterCameras = 300;
    public const int Last = 32000;
}
