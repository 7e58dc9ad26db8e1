using Vantor.Car;
using Vantor.Car.Preview;

namespace Vantor.Tools;

/// <summary>The catalogue of fabricated parts, as its cards show them.</summary>
public sealed class FabricatedSubject : IPictureSubject
{
    public string Name => "fabricated";
    public string Example => "all";
    public Int2 Size => new(320, 320);

    public Texture Draw(string what, Arguments arguments)
    {
        using var studio = new PartStudio(new Node("Studio"));
        var picture = new RenderTexture(Size.X, Size.Y);
        Texture Photograph(FabricationPartDefinition part)
        {
            studio.Photograph(new(part), picture);
            return Pictures.Read(picture);
        }
        return Pictures.Sheet([.. FabricationCatalog.Instance.Parts.Select(Photograph)], columns: 6);
    }
}
