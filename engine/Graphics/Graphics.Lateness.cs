namespace Vantor.Engine;

// Without a graphics card a frame that builds a screen, or has much to hand to the driver, would hold up taps and everything that moves on
// the screen. Then the last 3D picture stays for one more frame, and what was handed over by then is there for the next.
public static partial class Graphics
{
    // Since the frame began: when it is too late to begin the 3D picture, and to go on with it. The next frames may go on for longer.
    const double LatestStart = 0.011, LatestEnd = 0.015, MoreEachTime = 0.003;
    const int MostInARow = 3;

    // Where every frame is slow, none is late.
    const double UsualShare = 0.05, Lateness = 1.6;

    static RenderTexture? shown;
    static (Rect?, Rect?) partsShown;
    static double usualStart, usualEnd;
    static int fetchesBefore;

    /// <summary>Frames are shown as they come, as in a window. Tools and tests want each to be whole.</summary>
    public static bool IsPaced { get => field || Window.IsOpen; set; }

    /// <summary>Whether the 3D picture may stay now. It must not where it follows the player's hand, nor where a cover waits for the next.</summary>
    public static Func<bool>? MayStay { get; set; }

    /// <summary>How many frames have shown the present 3D picture again.</summary>
    public static int FramesStayed { get; private set; }

    static bool CanStay(Int2 size) => shown != null && shown.Width == size.X && shown.Height == size.Y && FramesStayed < MostInARow
        && (partsShown == default || partsShown == Parts) && MayStay?.Invoke() == true;

    // Where something hid the picture, nothing was drawn.
    static (Rect?, Rect?) Parts => cameras.Find(static camera => camera.Target == null) is { } seen ? (seen.SeenPart, seen.HiddenPart) : default;

    // What took long to build is there for the next frame.
    static bool IsTooLate => FramesStayed == 0 && Time.Real - Time.FrameBegan > Math.Max(LatestStart, usualStart * Lateness);

    static double LatestMoment => Time.FrameBegan + Math.Max(LatestEnd, usualEnd * Lateness) + FramesStayed * MoreEachTime;

    // Drawing that is slow for no such reason is not begun anew, since it would be no faster then.
    static bool HasFetched => Gpu.Fetches != fetchesBefore;

    static RenderTexture Stay()
    {
        FramesStayed++;
        return shown!;
    }

    // The next picture goes elsewhere, so that this one is whole for as long as it is shown.
    static void NoteShown(RenderTexture picture, double start)
    {
        (start, double end) = (start - Time.FrameBegan, Time.Real - Time.FrameBegan);
        usualStart += (start - usualStart) * UsualShare;
        usualEnd += (end - usualEnd) * UsualShare;
        scene = shown;
        shown = picture;
        partsShown = Parts;
        FramesStayed = 0;
    }

    static void ForgetShown()
    {
        if (shown == null) return;
        StillView.Lose(shown);
        shown.DestroyNow();
        (shown, FramesStayed) = (null, 0);
    }
}
