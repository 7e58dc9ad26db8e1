using Silk.NET.OpenGL;

namespace Vantor.Engine;

internal sealed unsafe partial class GpuProgram
{
    // A driver that stores no machine code takes far longer each time, and then nothing is shelved any more.
    const double SlowSeconds = 0.015;
    const int EnoughTaken = 8;

    // A draw that takes so long has had machine code made for it.
    const double CompilingSeconds = 0.006, FilingSeconds = 1, AskingSeconds = 0.001;

    static readonly IdleSweep<GpuProgram> all = new();
    static int taken;
    static double quickest = double.MaxValue, takenAt, askedAt, workedBefore;

    // Since then a scene is being played that may need any of them at once.
    static double playedSince = double.PositiveInfinity;

    // The driver has time to file machine code again.
    static double filesFrom;

    byte[] binary = [];
    GLEnum binaryFormat;
    bool wasUsed, isWatched, beganAfresh;
    double usualReturn, renewAt = double.PositiveInfinity;

    public readonly record struct SetAside(uint Handle, bool BeganAfresh, double RenewAt);

    /// <summary>How many the driver holds.</summary>
    public static int HeldCount { get; private set; }

    public static bool CanShelve => Gpu.IsSoftware && (taken < EnoughTaken || quickest < SlowSeconds);

    public bool IsHeld => handle != 0;

    public static bool AreKept => playedSince < double.PositiveInfinity;

    bool IsDue => lastUse < Math.Min(Time.UnscaledNowExact - IdleSweep<GpuProgram>.Patience, playedSince)
        || Time.Real > Math.Max(renewAt, filesFrom);

    /// <summary>Once a frame.</summary>
    public static void ShelveIdle()
    {
        takenAt = 0;
        all.Step(static program => program.IsDue && program.Leave());
    }

    /// <summary>Whatever is drawn with from now on stays until the scene changes.</summary>
    public static void KeepWhatIsUsed() => playedSince = Math.Min(playedSince, Time.UnscaledNowExact);

    /// <summary>Call it for as long as all processors are busy, since the driver files nothing then.</summary>
    public static void PutOffFiling() => filesFrom = Time.Real + FilingSeconds;

    /// <summary>At a change of scene, when most of what was just drawn will not be needed soon.</summary>
    public static void ShelveAll()
    {
        playedSince = double.PositiveInfinity;
        all.All(static program => program.Leave());
    }

    /// <summary>As if it had just been drawn with.</summary>
    public void StayReady() => lastUse = Time.UnscaledNowExact;

    /// <summary>False if that cannot be done.</summary>
    public bool Shelve()
    {
        if (handle == 0) return true;
        if (!CanShelve) return false;
        if (binary.Length == 0) binary = ReadBinary();
        if (binary.Length == 0) return false;
        if (inUse == this) Gl.UseProgram(0);
        if (inUse == this) (inUse, takenAt) = (null, 0);
        Gl.DeleteProgram(handle);
        handle = 0;
        HeldCount--;
        (beganAfresh, renewAt) = (true, double.PositiveInfinity);
        return true;
    }

    /// <summary>What the scene draws with is set aside, and the next draw begins afresh. Null if that cannot be done.</summary>
    public SetAside? StandAside()
    {
        if (handle == 0 || !CanShelve) return null;
        if (binary.Length == 0) binary = ReadBinary();
        if (binary.Length == 0) return null;
        SetAside own = new(handle, beganAfresh, renewAt);
        handle = 0;
        HeldCount--;
        return own;
    }

    /// <summary>The scene goes on with its own.</summary>
    public void StepBack(SetAside own)
    {
        if (inUse == this) Gl.UseProgram(0);
        if (inUse == this) (inUse, takenAt) = (null, 0);
        if (handle == 0) HeldCount++;
        Gl.DeleteProgram(handle);
        handle = own.Handle;
        beganAfresh = own.BeganAfresh;
        renewAt = own.RenewAt;
        sentPose = default;
        sentFrom = default;
        // What it holds is no longer known.
        foreach (Uniform uniform in uniforms) Array.Fill(uniform.Sent, new Vector4(float.NaN));
    }

    /// <summary>
    /// When a draw begins. On a busy machine any may last as long as the making of machine code, so its work counts. Asking for that takes as
    /// long as a small draw, and is done once a millisecond.
    /// </summary>
    public static double BeginDraw()
    {
        double now = Time.Real;
        if (now > askedAt + AskingSeconds) (askedAt, workedBefore) = (now, Time.Worked);
        return now;
    }

    /// <summary>
    /// A software driver files machine code on the disk under the program's text, which it changes each time it makes some. The second
    /// piece would never be found again, so after each the program begins afresh: in a rehearsal at once, and in a scene a little later,
    /// since the driver takes a while to file it.
    /// </summary>
    /// <param name="started">What <see cref="BeginDraw"/> gave.</param>
    public void NoteDrawn(double started, bool isRehearsal)
    {
        double took = Time.Real - started;
        if (took > CompilingSeconds) took = Math.Min(took, Time.Worked - workedBefore);
        if (isRehearsal)
        {
            if (took > CompilingSeconds) Shelve();
            return;
        }
        // What returns from the disk can take as long, if it is large or the machine slow.
        bool hasCompiled = took > Math.Max(beganAfresh ? SlowSeconds : CompilingSeconds, 2 * usualReturn);
        if (beganAfresh) usualReturn = Math.Max(usualReturn, took);
        beganAfresh = false;
        if (!hasCompiled) return;
        Gpu.NoteFetch();
        renewAt = Math.Min(renewAt, Time.Real + FilingSeconds);
    }

    void Watch()
    {
        if (!isWatched) all.Watch(this);
        isWatched = true;
    }

    // As the sweep does it, which then looks at it no more.
    bool Leave() => !(isWatched = !Shelve());

    // Nor is what was just compiled quite the same as what returns from the shelf.
    GpuProgram AsItReturns()
    {
        Shelve();
        return this;
    }

    void TakeFromShelf()
    {
        takenAt = wasUsed ? Time.Worked : 0;
        Gpu.NoteFetch();
        handle = Gl.CreateProgram();
        HeldCount++;
        fixed (byte* bytes = binary) Gl.ProgramBinary(handle, binaryFormat, bytes, (uint)binary.Length);
        Watch();
        Gl.UseProgram(handle);
        inUse = this;
        sentPose = default;
        sentFrom = default;
        foreach (Uniform uniform in uniforms)
        {
            if (uniform.Unit >= 0) Gl.Uniform1(uniform.Locations[0], uniform.Unit);
            Array.Clear(uniform.Sent);
        }
    }

    // The driver fetches the machine code only for the draw, so this ends with the next program's turn.
    static void NoteTaken()
    {
        if (takenAt == 0) return;
        (taken, quickest, takenAt) = (taken + 1, Math.Min(quickest, Time.Worked - takenAt), 0);
    }

    byte[] ReadBinary()
    {
        var bytes = new byte[Gl.GetProgram(handle, ProgramPropertyARB.ProgramBinaryLength)];
        uint length = 0;
        fixed (byte* start = bytes) if (bytes.Length > 0) Gl.GetProgramBinary(handle, (uint)bytes.Length, out length, out binaryFormat, start);
        return length == bytes.Length ? bytes : [];
    }
}
