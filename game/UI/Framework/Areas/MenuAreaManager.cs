/*
 * Turns a screen or an area class into a live stage and makes it the active one. SwitchTo picks
 * the class through ClassFor, Require and Resolve find or load the instance, and Bring swaps it
 * in. Instances are shared through the areas dictionary, which OnCreate fills with the children
 * already present and Resolve extends on demand. Before a race, ReclaimInactiveAreasForRace
 * empties it of all but the racing area, so later requests load afresh.
 */
using Vantor.App;
using Vantor.Environment;

namespace Vantor.UI.Framework;

/// <summary>Loads the 3D stages as screens need them, keeps one active, and frees them before a race.</summary>
public sealed partial class MenuAreaManager : Component
{
    // It draws only for an area that is seen through it.
    [Authored(Optional = true)] Camera gameplayCamera;

    readonly Dictionary<Type, MenuArea> areas = [];
    Node inactiveAreaParent;

    public static MenuAreaManager Instance { get; private set; }

    /// <summary>
    /// An area destroyed meanwhile reads as null here.
    /// </summary>
    public MenuArea? ActiveArea { get => field.OrNull(); private set; }

    public MenuArea? AreaFor(Type screen)
    {
        if (ClassFor(screen) is { } areaClass) return Require(areaClass);
        Log.Error($"[MenuAreaManager] {screen?.Name ?? "<null>"} has no area; add it to ScreenAreas.");
        return null;
    }

    /// <param name="isHidden">The screen hides all of its stage. Then nobody need wait for the main menu's with its cars.</param>
    public void SwitchTo(Type screen, bool isHidden = false)
    {
        // Going from the garage to a hidden main menu screen brings the empty area and spares
        // loading the main menu's. If the main menu's area is already active, it stays.
        bool canBeEmpty = isHidden && ClassFor(screen) == MainMenu && ActiveArea?.GetType() != MainMenu;
        Bring(canBeEmpty ? Require(Empty) : AreaFor(screen));
    }

    public void SwitchToArea<T>() where T : MenuArea => Bring(Require(typeof(T)));

    /// <summary>
    /// May load the area, but does not activate it.
    /// </summary>
    public T? Get<T>() where T : MenuArea => Resolve(typeof(T)) as T;

    public void Bring(MenuArea? next)
    {
        // A failed lookup arrives as null and leaves the present area standing.
        if (next == null || next == ActiveArea) return;
        // The others go first, so that the old and the new area are not active together.
        DeactivateAll(keep: next);
        ActiveArea = next;
        gameplayCamera?.Enabled = next.RendersThroughGameplayCamera;
        Graphics.IsSceneSoft = next.IsSoft;
        next.Activate();
    }

    /// <summary>The one area of a class. One that has to be loaded first is inactive.</summary>
    public MenuArea? Resolve(Type areaType)
    {
        if (areaType == null) return null;
        // A destroyed instance may still be listed; it falls through to be loaded again and its
        // entry overwritten.
        if (areas.TryGetValue(areaType, out MenuArea? known) && known.IsAlive()) return known;
        if (!LazyAreaPaths.TryGetValue(areaType, out string? path)) return null;
        if (Assets.Load<Template>(path) is not { } template || template.Root.Get(areaType) == null)
        {
            Log.Error($"[MenuAreaManager] The listed lazy area {areaType.Name} did not load from {path}.");
            return null;
        }
        BootMemoryTrace.Mark("loading area " + areaType.Name);
        // Under an inactive parent the new root cannot become active in the tree. It is switched
        // off itself before it moves to the manager's node, so it stays inactive until Bring.
        inactiveAreaParent ??= new Node("Inactive area loading", Node) { Active = false };
        Node root = template.Instantiate(inactiveAreaParent);
        (root.Active, root.Name) = (false, template.Name);
        root.SetParent(Node);
        return areas[areaType] = (MenuArea)root.Get(areaType)!;
    }

    public void DeactivateAll(MenuArea? keep)
    {
        // Searches the scenes and not the dictionary, so a duplicate that OnCreate refused is
        // switched off too.
        foreach (MenuArea area in Scenes.FindAll<MenuArea>(Search.All))
        {
            if (area != keep) area.Deactivate();
        }
    }

    /// <param name="roadChanges">The last road has just been let go of, too.</param>
    public IEnumerator ReclaimInactiveAreasForRace(bool roadChanges = false)
    {
        // Without a racing area nothing is freed, and the present stage stays.
        if (Resolve(Racing) is not { } racing) yield break;
        Bring(racing);
        // Copied first, because the loop removes entries from the dictionary.
        Type[] others = [.. areas.Keys.Where(areaClass => areaClass != Racing)];
        foreach (Type areaClass in others)
        {
            areas.Remove(areaClass, out MenuArea? area);
            area.OrNull()?.Node.Destroy();
        }
        // With no area freed and no road change, the wait and the unloading are skipped.
        if (others.Length == 0 && !roadChanges) yield break;
        yield return null;
        Assets.UnloadUnused(loadsNext: roadChanges);
        BootMemoryTrace.Mark("reclaimed inactive menu areas");
    }

    protected override void OnCreate()
    {
        Instance = this;
        foreach (MenuArea area in Node.FindAllInChildren<MenuArea>())
        {
            // The first child of a class wins.
            if (areas.TryAdd(area.GetType(), area)) continue;
            string first = areas[area.GetType()].Node.Name;
            Log.Error($"[MenuAreaManager] Two {area.GetType().Name}s under {Node.Name}: '{first}' and '{area.Node.Name}'. "
                + $"Using '{first}'; delete the other.");
        }
        DeactivateAll(keep: null);
    }

    protected override void OnDestroy()
    {
        // A newer manager may have taken the place already, and must keep it.
        if (Instance == this) Instance = null!;
    }

    static Type? ClassFor(Type screen) => DynamicAreaFor(screen) ?? (screen == null ? null : ScreenAreas.GetValueOrDefault(screen));

    MenuArea? Require(Type areaClass)
    {
        MenuArea? area = Resolve(areaClass);
        if (area == null) Log.Error($"[MenuAreaManager] No {areaClass.Name} under {Node.Name}.");
        return area;
    }
}
