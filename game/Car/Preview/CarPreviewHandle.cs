namespace Vantor.Car.Preview;

/// <summary>Keeps one car picture alive. Release it when the picture is no longer shown.</summary>
public sealed class CarPreviewHandle
{
    Action? release;

    internal CarPreviewHandle(string key, Action release) => (Key, this.release) = (key, release);

    public string Key { get; }
    public bool Released => release == null;

    /// <summary>Null until the picture is drawn.</summary>
    public Texture? Texture => Released ? null : RuntimeCarPreviewService.GetCached(Key);

    /// <summary>Where the car lies in the picture.</summary>
    public Rect CropUV => RuntimeCarPreviewService.GetCropUV(Key);

    public void Release()
    {
        Action? once = release;
        release = null;
        once?.Invoke();
    }
}
