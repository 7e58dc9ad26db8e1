namespace Vantor.Engine;

/// <summary>
/// A short film. Its frames are not stored but painted when they are due, by a material that gets the frame's number as _Frame and
/// the still as _MainTex, with its place in _StillUv. Frames hold their colours multiplied by their opacity.
/// </summary>
public sealed class VideoClip : Asset
{
    public int width = 256, height = 256, frameCount = 1;
    public float frameRate = 30f;
    public Material? painter;
    public UI.Sprite? still;
}
