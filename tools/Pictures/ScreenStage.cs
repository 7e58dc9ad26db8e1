using Vantor.UI;

namespace Vantor.Tools;

/// <summary>Puts a screen or widget on a canvas over the menus' ground colour, for pictures and measurements.</summary>
public static class ScreenStage
{
    /// <summary>Sample pictures are drawn this much finer than they are shown, which smooths their edges.</summary>
    const int Fineness = 2;

    public static Node Show(Template template)
    {
        var ground = new Node("Ground", Canvas.Create("Behind", sortingOrder: -1).Node).Add(new Image { Color = Color.Parse("#050C1C") });
        ground.Rect.Fill();
        return template.Instantiate(template.Root.Get<Canvas>() == null ? Canvas.Create("Canvas").Node : null);
    }

    /// <summary>Also fills every <see cref="SamplePicture"/>. Each is drawn in a fresh engine, so the screen is built twice.</summary>
    public static Node ShowWithSamples(Template template)
    {
        Int2 screen = Screen.Size;
        var orders = SamplesIn(Show(template)).ConvertAll(sample => (sample.subject, Size: sample.Node.Rect().ScreenRect.Size));
        var pictures = orders.ConvertAll(order => Draw(order.subject, Int2.Round(order.Size * Fineness)));

        GameLoop.Reset();
        Screen.Size = screen;
        Node root = Show(template);
        foreach (var (sample, picture) in SamplesIn(root).Zip(pictures))
        {
            var image = sample.Node.Get<RawImage>();
            (image.Picture, image.Material) = (picture, UiMaterials.Rendered);
        }
        return root;
    }

    static List<SamplePicture> SamplesIn(Node root)
    {
        Canvases.UpdateNow();
        return root.FindAllInChildren<SamplePicture>(Search.ActiveOnly).FindAll(sample => sample.subject != "");
    }

    static Texture Draw(string commandLine, Int2 size)
    {
        var arguments = new Arguments([.. commandLine.Split(' '), "--size", $"{size.X}x{size.Y}"]);
        return PictureCommand.Draw(arguments.Words[0], arguments);
    }
}
