using Vantor.UI.Framework;
namespace Vantor.UI.Rewards;

/// <summary>What the level-up and the reward popup share: each exists once, above every screen, and takes the keys while it shows.</summary>
public static class RewardOverlays
{
    public static bool AnyVisible => RewardPopupScreenView.Instance is { Visible: true } || LevelUpScreenView.Instance is { Visible: true };

    internal static bool ContinuePressed => Input.WasTapKeyPressed || MenuNavigator.BackPressedThisFrame();

    /// <param name="owner">Named in the errors.</param>
    internal static T? Create<T>(string path, string nodeName, string owner) where T : Component
    {
        if (Assets.Load<Template>(path) is not { } template)
        {
            Log.Error($"[{owner}] Missing authored screen at {path}.");
            return null;
        }

        Node node = template.Instantiate();
        node.Name = nodeName;
        node.KeepAcrossScenes();
        if (node.Get<T>() is { } view) return view;

        Log.Error($"[{owner}] The authored screen is missing {typeof(T).Name}.");
        node.Destroy();
        return null;
    }

    /// <summary>Gives the picture its own proportions, as large as fits the box.</summary>
    internal static void FitPicture(RawImage image, UiRect box, float boost = 1f)
    {
        Vector2 pixels = PixelSize(image);
        if (pixels.X > 0f && pixels.Y > 0f) image.Rect.Size = pixels * (boost * MathF.Min(box.Width / pixels.X, box.Height / pixels.Y));
    }

    internal static Vector2 PixelSize(RawImage image) =>
        image.Picture is { } texture ? Vector2.Abs(image.UvRect.Size) * new Vector2(texture.Width, texture.Height) : Vector2.Zero;
}
