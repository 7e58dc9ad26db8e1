namespace Vantor.Tools;

/// <summary>Finger and keys. A target is a text in sight, in any case, or the id of a node ("list/row" for one within another).</summary>
public sealed partial class ScriptedPlayer
{
    const int DragSteps = 8;

    /// <summary>Every text in sight, without its tags. An open popup hides what lies below it.</summary>
    public IEnumerable<string> Texts =>
        Sight.Frontmost().Select(seen => seen.Graphic).OfType<Text>().Select(Sight.WordsOf).Where(text => text != "");

    /// <summary>Whether some text in sight contains this one.</summary>
    public bool Sees(string text) => Texts.Any(shown => shown.Contains(text, StringComparison.OrdinalIgnoreCase));

    /// <summary>Taps, and waits for what that sets in motion.</summary>
    /// <exception cref="PlayException">The target is missing, hidden, covered or disabled.</exception>
    public ScriptedPlayer Tap(string target) => TapNow(target).Settle();

    public ScriptedPlayer Tap(Node target) => TapNow(() => Reach([target], target.Name)).Settle();

    /// <summary>Taps and returns at once, in the middle of whatever follows.</summary>
    public ScriptedPlayer TapNow(string target) => TapNow(() => Locate(target));

    /// <summary>Taps a pixel, whatever is there.</summary>
    public ScriptedPlayer TapAt(Vector2 pixel) => Touch(PointerAction.Down, pixel).Touch(PointerAction.Up, pixel);

    public ScriptedPlayer TapAnywhere() => TapAt((Vector2)Screen.Size * new Vector2(0.5f, 0.12f)).Settle();

    /// <summary>Rests the mouse on a target.</summary>
    public ScriptedPlayer Point(string target)
    {
        Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Move, Locate(target)));
        return Frame();
    }

    /// <summary>Puts a finger down and leaves it there.</summary>
    public ScriptedPlayer Hold(string target) => Touch(PointerAction.Down, Locate(target));

    /// <param name="by">In canvas units, y up.</param>
    public ScriptedPlayer Drag(string target, Vector2 by) => DragAt(Locate(target), by * Canvases.Running[0].Scale);

    /// <summary>Drags from a pixel, whatever is there.</summary>
    public ScriptedPlayer DragAt(Vector2 from, Vector2 way)
    {
        Touch(PointerAction.Down, from);
        for (int step = 1; step <= DragSteps; step++) Touch(PointerAction.Move, from + way * step / DragSteps);
        return Touch(PointerAction.Up, from + way);
    }

    /// <param name="notches">Positive is away from the player.</param>
    public ScriptedPlayer Scroll(string target, float notches)
    {
        Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Wheel, Locate(target), new Vector2(0f, notches)));
        return Frame();
    }

    public ScriptedPlayer Touch(PointerAction action, Vector2 pixel)
    {
        Input.SendPointer(new PointerInput(0, action, pixel));
        return Frame();
    }

    public ScriptedPlayer Type(string text)
    {
        if (!Input.WantsText) throw Failure("No text field has the keyboard");
        Input.SendText(text);
        return Frame();
    }

    public ScriptedPlayer Press(Key key)
    {
        Input.SendKey(key, down: true);
        Frame();
        Input.SendKey(key, down: false);
        return Frame();
    }

    public ScriptedPlayer Press(PadButton button)
    {
        Input.SendButton(button, down: true);
        Frame();
        Input.SendButton(button, down: false);
        return Frame();
    }

    /// <summary>The system's back, and what it sets in motion.</summary>
    public ScriptedPlayer Back() => Press(Key.Escape).Settle();

    /// <summary>The pixel at which a finger reaches the target.</summary>
    public Vector2 Locate(string target)
    {
        List<Node> nodes = [.. Canvases.Running.Where(canvas => canvas.Parent == null).SelectMany(canvas => canvas.Node.Tree())];
        IEnumerable<Node> byText = nodes.Where(node =>
            node.Get<Text>() is { } text && OneLine(Sight.WordsOf(text)).Equals(OneLine(target), StringComparison.OrdinalIgnoreCase));
        string[] ids = target.Split('/');
        IEnumerable<Node> byId = nodes.Where(node => node.Name == ids[0])
            .Select(node => ids.Skip(1).Aggregate(node, (outer, id) => outer?.FindDescendant(id))).OfType<Node>();
        return Reach([.. byText, .. byId], target);
    }

    // Where a caption breaks is a matter of room.
    static string OneLine(string words) => words.Replace('\n', ' ');

    Vector2 Reach(List<Node> candidates, string name)
    {
        List<Seen> sight = Sight.All();
        string obstacle = candidates.Count == 0 ? "not there" : "hidden";
        foreach (Node node in candidates)
        {
            List<Seen> parts = sight.FindAll(seen => seen.Graphic.Node.IsWithin(node));
            if (parts.Count == 0 && (!node.IsActiveInTree || node.Get<TouchArea>() == null)) continue;
            Rect box = node.Rect().ScreenRect;
            Vector2 pixel = (parts.Count > 0 && box.Overlaps(parts[0].Clip) ? box.Intersection(parts[0].Clip) : box).Center;
            if ((obstacle = ObstacleAt(pixel, node)) == null) return pixel;
        }
        throw Failure($"\"{name}\" is {obstacle}");
    }

    static string ObstacleAt(Vector2 pixel, Node target)
    {
        var hits = new List<Graphic>();
        Canvases.Raycast(pixel, hits);
        if (hits.Count == 0) return "not touchable";
        Node hit = hits[0].Node, taker = Pointers.FindHandler<IPointerHandler>(hit), own = Pointers.FindHandler<IPointerHandler>(target);

        // A caption may also lie on its control without being a part of it.
        bool reached = taker != null
            && (taker == own || taker.IsWithin(target) || (target.Get<Text>() != null && taker.Parent == target.Parent));
        if (!reached) return $"covered by {hit.Path}";
        return taker.Get<Control>() is { IsUsable: false } ? "disabled" : null;
    }
}
