/*
 * Gathers GLSL per stage and composes the full text that a driver gets. MarkPlace writes #line
 * directives whose numbers hold both a file's position in the files list and a line; Report takes
 * such numbers apart again. Both rest on LinesPerFile and on the list keeping its order, so files
 * are only added at its end. Compose leaves the stored sections as they are and can be called for
 * each stage and set of keywords.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Vantor.Engine;

/// <summary>
/// The values are indices into the sections array.
/// </summary>
internal enum ShaderStage { Common, Vertex, Fragment }

/// <summary>A shader's GLSL with its includes laid in, and the way back from a driver's message to the author's file and line.</summary>
internal sealed partial class ShaderSource
{
    // Drivers disagree on source numbers, so the file is folded into the line number.
    const int LinesPerFile = 10000;

    /// <summary>
    /// In clipPoint the fourth component 0 leaves out the translation in uWorldToClip. Subtracting
    /// the camera position replaces the view's share of it, and uViewToClip[3], the last column,
    /// adds the projection's.
    /// </summary>
    const string Preamble = """
        uniform mat4 uObjectToWorld;
        uniform mat4 uWorldToView;
        uniform mat4 uViewToClip;
        uniform mat4 uWorldToClip;
        uniform mat4 uClipToWorld;
        uniform vec3 uCameraPosition;
        uniform vec3 uCameraRight;
        uniform vec3 uCameraUp;
        uniform vec3 uCameraForward;
        uniform vec2 uCameraRange;
        uniform vec4 uScreen;
        uniform vec2 uTime;
        uniform float uLightLayers;
        vec3 worldPoint(vec3 point) { return (uObjectToWorld * vec4(point, 1.)).xyz; }
        vec3 worldDirection(vec3 direction) { return mat3(uObjectToWorld) * direction; }
        // Taken from the camera: far out on a map, rounding would swallow the gap between a sign's board and its arrow.
        vec4 clipPoint(vec3 world) { return uWorldToClip * vec4(world - uCameraPosition, 0.) + uViewToClip[3]; }

        """;

    readonly StringBuilder[] sections = [new(), new(), new()];
    readonly List<string> files = [];

    /// <summary>Defines and the uniforms of the declared properties.</summary>
    public List<string> Declarations { get; } = [];

    public bool HasCode(ShaderStage stage) => sections[(int)stage].Length > 0;

    public void Append(ShaderStage stage, string line) => sections[(int)stage].Append(line).Append('\n');

    /// <summary>Says where the lines that follow come from.</summary>
    public void MarkPlace(ShaderStage stage, string file, int line)
    {
        if (!files.Contains(file)) files.Add(file);
        Append(stage, $"#line {(files.IndexOf(file) + 1) * LinesPerFile + line}");
    }

    /// <summary>
    /// The copied #line directives count by the other source's file list, so they stay true only if
    /// this list is empty beforehand.
    /// </summary>
    public void CopyFrom(ShaderSource other)
    {
        files.AddRange(other.files);
        Declarations.AddRange(other.Declarations);
        for (int i = 0; i < sections.Length; i++) sections[i].Append(other.sections[i]);
    }

    public string Compose(ShaderStage stage, IEnumerable<ShaderId> keywords)
    {
        // GLSL wants #version before all else. The keywords follow, so that everything below can
        // test them.
        var text = new StringBuilder("#version 410 core\n");
        foreach (ShaderId keyword in keywords) text.Append($"#define {keyword} 1\n");
        if (stage == ShaderStage.Vertex)
        {
            // Since varying means out here and in for fragments, one declaration in the common
            // section serves both stages.
            text.Append("#define VERTEX 1\n#define varying out\n");
            foreach (VertexChannel channel in Enum.GetValues<VertexChannel>())
                text.Append($"layout(location = {(int)channel}) in vec{(channel <= VertexChannel.Normal ? 3 : 4)} a{channel};\n");
        }
        else text.Append("#define FRAGMENT 1\n#define varying in\nout vec4 outColor;\n");
        if (!Graphics.IsSoftware) text.Append("#define GRAPHICS_CARD 1\n");
        return text.Append(Preamble).AppendJoin('\n', Declarations).Append('\n')
            .Append(sections[(int)ShaderStage.Common]).Append(sections[(int)stage]).ToString();
    }

    /// <summary>Logs a driver's complaints, each under the file and line that it means.</summary>
    public void Report(string driverLog, string shaderFile)
    {
        foreach (string complaint in driverLog.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Take(8))
        {
            Match match = Complaint().Match(complaint);
            (int file, int line) = match.Success ? Math.DivRem(int.Parse(match.Groups[1].Value), LinesPerFile) : (0, 1);
            if (file >= 1 && file <= files.Count) Log.Fault(files[file - 1], line, match.Groups[2].Value);
            else Log.Fault(shaderFile, 1, complaint);
        }
    }

    /// <summary>
    /// Fits forms such as "0:20012: text" and "0(20012) : text". Five digits are the least that a
    /// marked line can have, so complaints about the unmarked lines at the top do not match.
    /// </summary>
    [GeneratedRegex(@"\d+[:(](\d{5,8})\)?(?:\(\d+\))? ?: *(.*)")]
    private static partial Regex Complaint();
}
