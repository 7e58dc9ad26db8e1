/*
 * Turns a material's text into a Material. Begin makes the base from the first statement, a shader
 * or a copy of another material, and Apply then lays each later statement over it in file order.
 */
namespace Vantor.Engine;

/// <summary>Reads a ".material" text: its shader or the material that it is like, then what differs.</summary>
internal static class MaterialReader
{
    public static Material Read(string path)
    {
        string file = Assets.ShortName(path);
        Statement[] statements = [.. Statement.Split(file, File.ReadAllText(path))];
        // Without a base there are no declared properties to check the other statements against,
        // so they are skipped.
        if (Begin(file, statements.FirstOrDefault()) is not { } material) return new Material(StandIn.Shader);
        foreach (Statement statement in statements.Skip(1)) Apply(statement, material);
        return material;
    }

    static Material? Begin(string file, Statement? first)
    {
        // The copy keeps Apply from changing the loaded material that others share.
        Material? material = first?.Words switch
        {
            ["shader", var name] => Shader.Find(name) is { } shader ? new Material(shader) : null,
            ["like", var path] => Assets.Load<Material>(path)?.Copy(),
            _ => null,
        };
        if (material == null) Log.Fault(file, first?.Line ?? 1, "expected \"shader\" or \"like\" and the path of one that exists");
        return material;
    }

    static void Apply(Statement statement, Material material)
    {
        (RenderState state, int queue) = (material.State, material.Queue);
        // Keywords are only switched on here, so those that come with "like" stay on.
        if (statement.Words is ["tag", var name, var value]) material.SetTag(name, value);
        else if (statement.Keyword == "keywords") Array.ForEach(statement.Arguments, keyword => material.SetKeyword(keyword, true));
        else if (StateText.Read(statement, ref state, ref queue))
        {
            // Unset, state and queue follow the shader; naming its own queue, say 2000, leaves the
            // material's unset.
            if (state != material.State) material.State = state;
            if (queue != material.Queue) material.Queue = queue;
        }
        else if (material.Has(statement.Keyword)) StateText.ReadValue(statement, firstWord: 1, statement.Keyword, material.Properties);
        else statement.Fault($"expected a property of {material.Shader.FullName}, tag, keywords or {StateText.Known}");
    }
}
