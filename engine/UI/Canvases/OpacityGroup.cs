namespace Vantor.Engine.UI;

/// <summary>Fades everything on and below its node, and decides whether it can be touched and used.</summary>
public sealed class OpacityGroup : Component
{
    [Authored] float alpha = 1f;
    [Authored] bool interactable = true, blocksRaycasts = true, ignoreParents;

    public float Alpha { get => alpha; set => alpha = Maths.Clamp01(value); }

    /// <summary>While false, the controls below do nothing; they still catch touches.</summary>
    public bool Interactable { get => interactable; set => interactable = value; }

    /// <summary>While false, touches go through everything below.</summary>
    public bool BlocksRaycasts { get => blocksRaycasts; set => blocksRaycasts = value; }

    /// <summary>Frees this part of the tree from the groups above it.</summary>
    public bool IgnoreParents { get => ignoreParents; set => ignoreParents = value; }

    /// <summary>What the groups above the node leave of it.</summary>
    public static float AlphaOf(Node? node)
    {
        float left = 1f;
        for (; node != null; node = node.Parent)
        {
            if (node.Get<OpacityGroup>() is not { Enabled: true } group) continue;
            left *= group.alpha;
            if (group.ignoreParents) break;
        }
        return left;
    }

    /// <summary>Whether no group above the node forbids its use.</summary>
    public static bool AllowsUse(Node? node)
    {
        for (; node != null; node = node.Parent)
        {
            if (node.Get<OpacityGroup>() is not { Enabled: true } group) continue;
            if (!group.interactable || group.ignoreParents) return group.interactable;
        }
        return true;
    }
}
