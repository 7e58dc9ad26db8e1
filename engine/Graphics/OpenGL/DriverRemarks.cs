using System.Runtime.InteropServices;
using System.Text.RegularExpressions;
using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>
/// What a driver has to say of how it is used, which it tells makers only. Errors are logged, and so is what slows it down in one frame
/// after another.
/// </summary>
static unsafe partial class DriverRemarks
{
    const int FramesInARow = 10;

    static readonly DebugProc listener = Hear;
    static readonly Dictionary<string, (int LastFrame, int InARow)> slowdowns = [];

    public static void Listen(GL gl)
    {
        gl.Enable(EnableCap.DebugOutput);
        gl.Enable(EnableCap.DebugOutputSynchronous);
        gl.DebugMessageCallback(listener, null);
    }

    static void Hear(GLEnum source, GLEnum type, int id, GLEnum severity, int length, nint message, nint context)
    {
        string text = Marshal.PtrToStringUTF8(message, length).Trim();
        if (type == GLEnum.DebugTypeError) Log.Error($"[Driver] {text}");
        // While new things come into view, one shader after another is compiled, each once.
        if (type != GLEnum.DebugTypePerformance || text.StartsWith("Compiling")) return;
        string kind = Numbers().Replace(text, "#");
        (int lastFrame, int inARow) = slowdowns.GetValueOrDefault(kind);
        if (lastFrame == Time.FrameCount) return;
        inARow = lastFrame == Time.FrameCount - 1 ? inARow + 1 : 1;
        slowdowns[kind] = (Time.FrameCount, inARow);
        if (inARow == FramesInARow) Log.Error($"[Driver] In every frame: {text}");
    }

    [GeneratedRegex(@"(0x)?\d[\da-f]*")]
    private static partial Regex Numbers();
}
