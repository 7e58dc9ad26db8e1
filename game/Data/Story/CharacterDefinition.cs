namespace Vantor.Data;

/// <summary>Someone in the story. Their name is never translated.</summary>
public sealed class CharacterDefinition : Asset, IIdentified
{
    public string id = "";
    public string displayName = "";
    public string shortName = "";
    public string role = "";
    public string bio = "";
    public string visualDescription = "";    // for the artists
    public bool isPlayer;
    public TeamDefinition team;
    public int orderInTeam;
    public string portrait = "";    // the pictures are large, so these are paths that load on use
    public string fullBody = "";
    public string mapFace = "";
    public Vector2 dialogueStance = new(0, 1);    // left and right edge of the lower body, as shares of the art's width
    public Vector2 dialogueBounds = new(0, 1);    // the same of all that is drawn
    public Vector2 dialogueFit = new(1, 0);    // size, and how far the art moves down
    public Color themeColor = Color.White;    // white: the team's
    public BotDriverDefinition driver;

    public new string Id => id.OrIfEmpty(Name);
    public string DisplayName => displayName.OrIfEmpty(Name);
    public string ShortName => shortName.OrIfEmpty(DisplayName);
    public string Role => ContentLocalization.Field(this, "character", "role", role);
    public string Bio => ContentLocalization.Field(this, "character", "bio", bio);

    public string VisualDescription => visualDescription;
    public bool IsPlayer => isPlayer;
    public TeamDefinition Team => team;
    public int OrderInTeam => orderInTeam;
    /// <param name="mood">One of those that the figure's text names, or none.</param>
    public string FigurePath(string mood) => string.IsNullOrEmpty(mood) ? fullBody : $"{fullBody}.{mood}";

    public Sprite? Portrait => Assets.Load<Sprite>(portrait);
    public Sprite? FullBody => Assets.Load<Sprite>(fullBody);
    public Sprite? MapFace => Assets.Load<Sprite>(mapFace);
    public Vector2 DialogueStance => dialogueStance;
    public Vector2 DialogueBounds => dialogueBounds;
    public Vector2 DialogueFit => dialogueFit;
    public Color ThemeColor => themeColor;
    public BotDriverDefinition Driver => driver;

    public Color ResolveAccentColor() =>
        themeColor.Approximately(Color.White) ? team?.TeamColor ?? TeamDefinition.NeutralColor : themeColor;

    public Color ResolveNameColor() => TeamDefinition.ForLettering(ResolveAccentColor());
}
