using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>Makes goods of copies of the game's models: nothing on them runs, and they are measured, sized and turned to the shopper.</summary>
static class ProductModels
{
    const float SizeWithoutArt = 0.1f, LeastSize = 0.001f;

    /// <summary>In the world, hidden parts included.</summary>
    public static Bounds ProductBounds(Node product) => Measure(product) ?? new Bounds(product.Position, new Vector3(SizeWithoutArt));

    public static Bounds? Measure(Node product)
    {
        Bounds? box = null;
        foreach (var art in product.FindAllInChildren<MeshRenderer>())
        {
            Bounds piece = art.WorldBounds;
            if (box is { } sofar) piece.Encapsulate(sofar);
            box = piece;
        }
        return box;
    }

    /// <summary>The engine's own components stay, since they draw it.</summary>
    public static void DisableGameplayComponents(Node product)
    {
        foreach (var component in product.FindAllInChildren<Component>())
        {
            if (component is Collider || component.GetType().Assembly != typeof(Component).Assembly) component.Enabled = false;
            if (component is Body body) body.IsKinematic = true;
        }
    }

    /// <summary>What fills the picture hides much of the shelf behind it, which then costs nothing.</summary>
    public static void DrawFirst(Node product, bool first)
    {
        foreach (var art in product.FindAllInChildren<MeshRenderer>()) art.SortingOrder = first ? -1 : 0;
    }

    /// <summary>Gives it this largest dimension, whatever its model has.</summary>
    public static void NormalizeDisplay(Node product, float size)
    {
        if (Measure(product) is { } box) product.LocalScale *= size / MathF.Max(box.Size.Largest, LeastSize);
    }

    /// <summary>Goods face -z.</summary>
    public static void FaceCamera(Node product, Node cameraSocket) => product.Rotation = Turn.Look(-TowardsShopper(product, cameraSocket));

    /// <summary>Rims face +x.</summary>
    public static void FaceWheelToCamera(Node rim, Node cameraSocket) =>
        rim.Rotation = Turn.Look(Vector3.Cross(TowardsShopper(rim, cameraSocket), Vector3.Up));

    /// <summary>Moves it up or down until its top is at the hook.</summary>
    public static void HangFrom(Node product, float hookHeight) =>
        product.Position += Vector3.Up * (hookHeight - ProductBounds(product).Max.Y);

    /// <summary>What has a picture and no model is sold as a card in a bag, as stickers are.</summary>
    public static Node? Create(RetailStoreItem item, Node parent)
    {
        Template? model = item.DisplayTemplate ?? (item.Icon == null ? null : RetailStoreCatalog.StickerBagDisplayTemplate);
        if (model?.Instantiate(parent) is not { } product) return null;
        product.Get<StickerBag3D>()?.Sticker = item.Icon;
        return product;
    }

    static Vector3 TowardsShopper(Node product, Node cameraSocket) =>
        (cameraSocket.Position - product.Position).Flat.NormalizedOr(Vector3.Forward);
}
