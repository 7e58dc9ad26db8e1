using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>
/// One compiled variant of a shader. It remembers what its uniforms hold and sends only what differs.
/// A software driver holds over a megabyte for each, so there the idle ones are shelved as a few kilobytes, from which the driver has
/// them back in a millisecond.
/// </summary>
internal sealed unsafe partial class GpuProgram : GpuResource
{
    static readonly Texture blackCube = Texture.Cube(1);
    static readonly PropertyValue[] unset = new PropertyValue[1];
    static GpuProgram? inUse;

    // What the uniforms of the last draw were read from. While none of it changes, nor any texture unit, there is nothing to send.
    static (GpuProgram, Material, PropertyBlock?, PropertyBlock?, long Changes, long Binds) sentFrom;

    uint handle;
    readonly Uniform[] uniforms;
    readonly int objectToWorld;
    Matrix4x4 sentPose;
    double lastUse = Time.UnscaledNowExact;

    /// <param name="Complaint">Null if it can be drawn with.</param>
    internal sealed record Linked(uint Handle, string? Complaint);

    sealed record Uniform(ShaderId Id, int[] Locations, UniformType Type, int Unit, Vector4[] Sent);

    GpuProgram(uint handle)
    {
        this.handle = handle;
        HeldCount++;
        Gl.UseProgram(handle);
        inUse = this;
        objectToWorld = Gl.GetUniformLocation(handle, "uObjectToWorld");
        uniforms = [.. FindUniforms()];
        Watch();
    }

    /// <summary>Compiled on first use; null for a broken shader, whose faults are logged once.</summary>
    public static GpuProgram? Of(Shader shader, uint variant)
    {
        if (shader.Programs.TryGetValue(variant, out GpuProgram? program)) return program;
        return shader.Programs[variant] = shader.IsBroken ? null : Compile(shader, variant);
    }

    /// <summary>Has it compiled by another thread, if that takes a graphics card long. Answers whether it is there.</summary>
    /// <param name="isNext">Before all that was asked for so far.</param>
    public static bool Prepare(Shader shader, uint variant, bool isNext = false)
    {
        if (Gpu.IsSoftware || shader.IsBroken || shader.Programs.ContainsKey(variant) || !LinkThreads.All.CanHelp) return true;
        if (!shader.Coming.TryGetValue(variant, out Task<Linked>? coming))
        {
            shader.Coming[variant] = coming = new Task<Linked>(() => Link(Compose(shader, variant)));
            coming.Start(LinkThreads.All);
        }
        if (isNext) LinkThreads.All.Hurry(coming);
        return coming.IsCompleted;
    }

    public void Use(in DrawItem item)
    {
        NoteTaken();
        if (handle == 0) TakeFromShelf();
        if (inUse != this) Gl.UseProgram(handle);
        (inUse, lastUse, wasUsed) = (this, Time.UnscaledNowExact, true);
        if (objectToWorld >= 0 && sentPose != item.ToWorld)
        {
            sentPose = item.ToWorld;
            Gl.UniformMatrix4(objectToWorld, 1, false, in sentPose.M11);
        }
        var source = (this, item.Material, item.Block, item.SlotBlock, PropertyBlock.Changes, GpuTexture.Binds);
        if (source == sentFrom) return;
        foreach (Uniform uniform in uniforms) Send(uniform, in ValueOf(uniform.Id, item));
        sentFrom = source with { Binds = GpuTexture.Binds };
    }

    /// <summary>Once a frame, so that it keeps nothing in memory.</summary>
    public static void ForgetSource() => sentFrom = default;

    /// <summary>One after another. False if it is so late, in real time, that the rest waits for the next frame.</summary>
    public bool HandOverTextures(in DrawItem item, double end)
    {
        bool hasSent = false;
        foreach (Uniform uniform in uniforms)
        {
            if (uniform.Unit < 0 || TextureFor(uniform, ValueOf(uniform.Id, item)) is not { Uploaded: null } texture) continue;
            if (hasSent && Time.Real > end) return false;
            GpuTexture.BindAside(texture);
            hasSent = true;
        }
        return true;
    }

    /// <summary>What it reads for this item.</summary>
    public IEnumerable<(ShaderId Id, Texture Texture)> TexturesOf(DrawItem item) =>
        uniforms.Where(uniform => uniform.Unit >= 0).Select(uniform => (uniform.Id, TextureFor(uniform, ValueOf(uniform.Id, item))));

    // By the main thread, when the next frame begins.
    protected override void Delete()
    {
        if (handle != 0) HeldCount--;
        Gl.DeleteProgram(handle);
    }

    static Texture TextureFor(Uniform uniform, in PropertyValue value) =>
        value.Texture.OrNull() ?? (uniform.Type == UniformType.SamplerCube ? blackCube : Texture.Black);

    static ref readonly PropertyValue ValueOf(ShaderId id, in DrawItem item)
    {
        ref readonly PropertyValue value = ref unset[0];
        if (item.SlotBlock != null && Found(in value = ref item.SlotBlock.Find(id))) return ref value;
        if (item.Block != null && Found(in value = ref item.Block.Find(id))) return ref value;
        if (Found(in value = ref item.Material.Properties.Find(id)) || Found(in value = ref Shader.Globals.Find(id))) return ref value;
        return ref unset[0];
    }

    static bool Found(in PropertyValue value) => !Unsafe.IsNullRef(in value);

    static (string Vertex, string Fragment) Compose(Shader shader, uint variant) =>
        shader.Compose(shader.KeywordList.Where((_, bit) => (variant >> bit & 1) != 0));

    static GpuProgram? Compile(Shader shader, uint variant)
    {
        // The first frames need dozens.
        Display.ShowLife();
        if (Gpu.IsSoftware && shader.Tags.ContainsKey("Broad"))
        {
            (string vertex, string fragment) = Compose(shader, variant);
            // Where the vertices have no room for all of it, the plain way remains.
            if (Link(UniformRelay.Through(vertex, fragment)) is { Complaint: null } relaying) return new GpuProgram(relaying.Handle).AsItReturns();
            Log.Info($"{shader}: its vertices have no room for all that its pixels read, so it is drawn more slowly.");
        }
        (uint handle, string? complaint) = shader.Coming.Remove(variant, out Task<Linked>? coming) ? coming.Result : Link(Compose(shader, variant));
        if (complaint == null) return new GpuProgram(handle).AsItReturns();
        shader.Source.Report(complaint, shader + ".shader");
        return null;
    }

    // A driver may go on with what it was told while it is told more, and only waits when it is asked how that went.
    static Linked Link((string Vertex, string Fragment) source)
    {
        uint program = Gl.CreateProgram(), vertex = Attach(program, ShaderType.VertexShader, source.Vertex);
        uint fragment = Attach(program, ShaderType.FragmentShader, source.Fragment);
        Gl.LinkProgram(program);
        if (Graphics.LinkMilliseconds > 0) Thread.Sleep(Graphics.LinkMilliseconds);
        string? complaint = Gl.GetProgram(program, ProgramPropertyARB.LinkStatus) != 0 ? null
            : ComplaintAbout(vertex) ?? ComplaintAbout(fragment) ?? Gl.GetProgramInfoLog(program);
        // While they are attached, the driver keeps the stages' whole syntax trees.
        foreach (uint stage in (ReadOnlySpan<uint>)[vertex, fragment])
        {
            Gl.DetachShader(program, stage);
            Gl.DeleteShader(stage);
        }
        if (complaint != null) Gl.DeleteProgram(program);
        return new Linked(program, complaint);
    }

    static uint Attach(uint program, ShaderType type, string source)
    {
        uint stage = Gl.CreateShader(type);
        Gl.ShaderSource(stage, source);
        Gl.CompileShader(stage);
        Gl.AttachShader(program, stage);
        return stage;
    }

    static string? ComplaintAbout(uint stage) =>
        Gl.GetShader(stage, ShaderParameterName.CompileStatus) == 0 ? Gl.GetShaderInfoLog(stage) : null;

    IEnumerable<Uniform> FindUniforms()
    {
        int units = 0;
        for (uint i = 0; i < Gl.GetProgram(handle, ProgramPropertyARB.ActiveUniforms); i++)
        {
            string name = Gl.GetActiveUniform(handle, i, out int length, out UniformType type).Split('[')[0];
            int location = Gl.GetUniformLocation(handle, name);
            if (location < 0 || location == objectToWorld) continue;
            int unit = type is UniformType.Sampler2D or UniformType.SamplerCube ? units++ : -1;
            if (unit >= 0) Gl.Uniform1(location, unit);
            // Not every driver numbers the elements of an array in a row.
            int[] locations = [location, .. Enumerable.Range(1, length - 1).Select(at => Gl.GetUniformLocation(handle, $"{name}[{at}]"))];
            yield return new Uniform(name, locations, type, unit, new Vector4[type == UniformType.FloatMat4 ? 4 * length : length]);
        }
    }

    static void Send(Uniform uniform, in PropertyValue value)
    {
        if (uniform.Unit >= 0)
        {
            GpuTexture.Bind(TextureFor(uniform, value), uniform.Unit);
            return;
        }
        ReadOnlySpan<Vector4> wanted = value.Array ?? new ReadOnlySpan<Vector4>(in value.Vector);
        Span<Vector4> sent = uniform.Sent;
        if (wanted.Length > sent.Length) wanted = wanted[..sent.Length];
        if (MemoryMarshal.AsBytes(sent).StartsWith(MemoryMarshal.AsBytes(wanted)) && !sent[wanted.Length..].ContainsAnyExcept(Vector4.Zero))
            return;
        wanted.CopyTo(sent);
        sent[wanted.Length..].Clear();
        Transmit(uniform);
    }

    // Arrays of smaller types take one element from each vector.
    static void Transmit(Uniform uniform)
    {
        ReadOnlySpan<float> floats = MemoryMarshal.Cast<Vector4, float>(uniform.Sent);
        if (uniform.Type == UniformType.FloatVec4) Gl.Uniform4(uniform.Locations[0], floats);
        else if (uniform.Type == UniformType.FloatMat4) Gl.UniformMatrix4(uniform.Locations[0], false, floats);
        else for (int i = 0; i < uniform.Sent.Length; i++) Transmit(uniform.Locations[i], uniform.Type, uniform.Sent[i]);
    }

    static void Transmit(int location, UniformType type, Vector4 value)
    {
        switch (type)
        {
            case UniformType.Float: Gl.Uniform1(location, value.X); break;
            case UniformType.FloatVec2: Gl.Uniform2(location, value.X, value.Y); break;
            case UniformType.FloatVec3: Gl.Uniform3(location, value.X, value.Y, value.Z); break;
            case UniformType.Int or UniformType.Bool: Gl.Uniform1(location, (int)value.X); break;
        }
    }
}
