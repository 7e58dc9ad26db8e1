namespace Vantor.Environment;

/// <summary>Makes the surroundings that belong to a look.</summary>
public static class LookEnvironment
{
    /// <summary>A copy that is still switched off, and whose mist already has the look's settings when it wakes.</summary>
    public static Node InstantiateStaged(Template template, Node parent, SmokeFogSettings? smoke)
    {
        var instance = template.InstantiateDormant();
        (instance.Name, instance.Active) = (template.Name, false);
        GiveSmoke(instance, smoke);
        instance.SetParent(parent);
        return instance;
    }

    public static void GiveSmoke(Node instance, SmokeFogSettings? smoke)
    {
        if (smoke == null) return;
        foreach (var fog in instance.FindAllInChildren<SmokeFogController>()) fog.UseOwnedSettings(smoke);
    }
}
