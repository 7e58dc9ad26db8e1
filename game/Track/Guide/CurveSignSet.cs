namespace Vantor.Track;

/// <summary>Which sign announces a bend, by how far the bend turns.</summary>
public sealed class CurveSignSet : Asset
{
    public struct Rule
    {
        public Template prefab;

        /// <summary>A largest turn of 0 or less means that there is no limit.</summary>
        public float minTurnDegrees, maxTurnDegrees;

        public float spacing;
    }

    public List<Rule> rules = [];

    public bool TryPick(float turnDegrees, out Rule rule)
    {
        rule = rules.Find(one => one.prefab != null && one.minTurnDegrees <= turnDegrees
            && (one.maxTurnDegrees <= 0f || one.maxTurnDegrees >= turnDegrees));
        return rule.prefab != null;
    }
}
