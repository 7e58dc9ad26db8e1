namespace Vantor.UI.Stores;

/// <summary>Labels that each lie in a box of their own, which goes when there is no text for it.</summary>
static class BoxedLabels
{
    public static void Fill(Text[] labels, IReadOnlyList<string> texts)
    {
        for (int i = 0; i < labels.Length; i++)
        {
            if (labels[i] is not { } label) continue;
            label.Value = texts?.ElementAtOrDefault(i) ?? "";
            (label.Node.Parent ?? label.Node).Active = label.Value != "";
        }
    }
}
