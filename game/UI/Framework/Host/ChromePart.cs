/*
 * Slides one piece of the menu frame in or out by moving its root's children between their
 * authored positions and hidden ones. A slide is one BeginSlide, a Sample for each step, then
 * Apply, which lands it and switches the root on or off. With a null root nothing moves.
 */
namespace Vantor.UI.Framework;

/// <summary>One part of the shared frame. Its children slide out over the edge that they hang on, the top or the bottom one.</summary>
sealed class ChromePart
{
    readonly SharedMenuChrome flag;
    readonly Node? root;
    readonly OpacityGroup? group;
    readonly UiRect[] contents;
    readonly Vector2[] shownPositions, slideStarts, slideTargets;

    public ChromePart(SharedMenuChrome flag, Node? root)
    {
        (this.flag, this.root, group) = (flag, root, root?.GetOrAdd<OpacityGroup>());
        contents = root == null ? [] : [.. root.Children.ToArray().Select(child => child.Get<UiRect>()).OfType<UiRect>()];
        shownPositions = Array.ConvertAll(contents, content => content.Position);
        (slideStarts, slideTargets) = ([.. shownPositions], [.. shownPositions]);
    }

    public void Apply(SharedMenuChrome chrome)
    {
        for (int i = 0; i < contents.Length; i++) contents[i].Position = TargetPosition(i, chrome.HasFlag(flag));
        root?.Active = chrome.HasFlag(flag);
    }

    public void Fade(float alpha) => group?.Alpha = alpha;

    public void BeginSlide(SharedMenuChrome chrome)
    {
        // A part on its way out stays active until Apply, so that its slide is seen.
        if (chrome.HasFlag(flag)) root?.Active = true;
        // Starts are where the children stand now, so an interrupted slide turns without a jump.
        for (int i = 0; i < contents.Length; i++)
            (slideStarts[i], slideTargets[i]) = (contents[i].Position, TargetPosition(i, chrome.HasFlag(flag)));
    }

    public void Sample(float eased)
    {
        for (int i = 0; i < contents.Length; i++) contents[i].Position = Vector2.Lerp(slideStarts[i], slideTargets[i], eased);
    }

    Vector2 TargetPosition(int index, bool shown)
    {
        UiRect content = contents[index];
        // Hidden replaces the authored Y: a child 80 high goes to 80 when anchored at the top,
        // else to -80.
        return shown ? shownPositions[index] : shownPositions[index].WithY(content.AnchorMax.Y > 0.5f ? content.Height : -content.Height);
    }
}
