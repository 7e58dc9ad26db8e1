/*
 * Checks locale choice, table lookups, localized labels and the replacement of name tokens against
 * a small content tree. The constructor writes the table, names, team and character first, then
 * sets the development flag and a stored locale, and only then boots, because booting acts on
 * those settings. Tests switch language with SelectLocale and read the outcome through
 * LocalizationService, ContentRegistry, ContentLocalization or labels on the canvas. The flag and
 * the stored preference are shared state, so a test that needs another start has to reset and boot
 * again.
 */
namespace Vantor.Tests.Localization;

public sealed class LocalizationTests : CanvasTest
{
    public LocalizationTests()
    {
        // Entries can be lacking in two ways: "ui.empty" is present but empty, and "ui.unknown" is
        // not here at all. The group separator is what makes 1234 read "1 234" in Russian.
        WriteContent("Localization/Tables/ru/Vantor.json", """
            { "groupSeparator": " ", "entries": {
                "ui.play": "ИГРА", "ui.empty": "", "ui.price": "{silver:N0} монет", "content.team.night_owls.displayname": "Совы",
                "dialogue.first_run.a1": "Привет, {character:vurov}" } }
            """);
        // "team:gone" has no team file and "car:citizen" names no character, so these two can only
        // yield plain text, without a colour.
        WriteContent("ScriptNameReferences.json", """
            { "entries": [
                { "token": "character:vurov", "text": "Vurov", "character": "vurov" }, { "token": "team:owls:plural", "text": "the Owls" },
                { "token": "team:gone", "text": "the Gone" }, { "token": "car:citizen", "text": "Citizen" } ] }
            """);
        // The id is "owls", yet the table's key says "night_owls": the key follows the file name,
        // lowered, with the space as an underscore and the "!" dropped.
        WriteContent("Teams/Night Owls!.json", """{ "id": "owls", "displayName": "Owls", "teamColor": "#000000" }""");
        WriteContent("Characters/Vurov.json", """{ "id": "vurov", "themeColor": "#FF0000" }""");
        Application.IsDevelopmentBuild = true;
        Preferences.SetString(LocalizationService.Preference, "en");
        LocalizationBootstrap.Boot();
    }

    public override void Dispose()
    {
        // The flag is static and would otherwise carry over into whichever test runs next.
        Application.IsDevelopmentBuild = false;
        base.Dispose();
    }

    /// <summary>
    /// Case and underscores are forgiven and surplus subtags fall away, so "ZH-hant-tw" ends at
    /// "zh-Hant". Null and codes without a locale give "en", and so does "es-MX", although Spanish
    /// exists as "es-419". Outside the editor each of these rows gives "en".
    /// </summary>
    [Theory]
    [InlineData("pt_BR", "pt-BR", "latin")]
    [InlineData("ZH-hant-tw", "zh-Hant", "traditional-chinese")]
    [InlineData("en-XB-x", "en-XB", "arabic")]
    [InlineData("ru-RU", "ru", "companion")]
    [InlineData("en-GB", "en", "latin")]
    [InlineData("es-MX", "en", "latin")]
    [InlineData(null, "en", "latin")]
    public void CodesResolveOnlyInTheEditor(string requested, string resolved, string fontPack)
    {
        Assert.Equal((resolved, fontPack), (LocaleRegistry.Resolve(requested, editor: true), LocaleRegistry.FontPack(requested)));
        Assert.Equal("en", LocaleRegistry.Resolve(requested, editor: false));
    }

    [Theory]
    [InlineData(SystemLanguage.Spanish, "es-419")]
    [InlineData(SystemLanguage.French, "en")]
    [InlineData(SystemLanguage.Unknown, "en")]
    public void OnlySomeSystemLanguagesHaveALocale(SystemLanguage language, string code) =>
        Assert.Equal(code, LocaleRegistry.ResolveSystemLanguage(language, editor: true));

    /// <summary>
    /// The unknown key keeps its English text and the English comma even under Russian, while the
    /// translated price uses the table's separator. A placeholder without an argument, such as
    /// {other}, stays as written.
    /// </summary>
    [Theory]
    [InlineData("en", "PLAY|None|1,234 silver|1,234  {other}|Owls")]
    [InlineData("ru", "ИГРА|None|1 234 монет|1,234  {other}|Совы")]
    public void WhatTheTableLacksStaysEnglish(string locale, string texts)
    {
        Assert.True(LocalizationService.SelectLocale(locale));
        Assert.Equal(texts, string.Join('|',
            LocalizationService.Get("ui.play", "PLAY"),
            LocalizationService.Get("ui.empty", "None"),
            LocalizationService.Format("ui.price", "{silver:N0} silver", new { silver = 1234 }),
            LocalizationService.Format("ui.unknown", "{silver:N0}  {other}", new { silver = 1234 }),
            ContentRegistry.GetTeamById("owls").DisplayName));
    }

    /// <summary>
    /// False has two outcomes: "RU" is refused and leaves the constructor's "en" stored, while
    /// "de", which has no table here, is stored all the same. For "auto" the returned value is not
    /// judged, but SelectLocale still runs, being the left operand.
    /// </summary>
    [Theory]
    [InlineData("RU", false, "en")]
    [InlineData("de", false, "de")]
    [InlineData("auto", true, "")]
    public void AChoiceIsRememberedUnlessItIsRefused(string id, bool selected, string stored)
    {
        Assert.True(selected == LocalizationService.SelectLocale(id) || id == "auto");
        Assert.Equal(stored, Preferences.GetString(LocalizationService.Preference));
    }

    [Fact]
    public void APlayersBuildStaysEnglishWhateverIsStored()
    {
        // The constructor has already booted as a development build, so the loop is reset and both
        // settings changed before the second boot.
        GameLoop.Reset();
        Application.IsDevelopmentBuild = false;
        Preferences.SetString(LocalizationService.Preference, "ru");
        LocalizationBootstrap.Boot();
        Assert.Equal("PLAY", LocalizationService.Get("ui.play", "PLAY"));
    }

    [Fact]
    public void LabelsFollowTheLocaleAndReturnToWhatWasAuthored()
    {
        // The profile applies to Russian only: 20 × 1.5 = 30 there, and 20 again in English.
        WriteContent("Tests/Large.json", """{ "localeId": "ru", "scale": 1.5 }""");
        var labels = Show("""
            <Node>
              <Text style="name" key="ui.play" text="PLAY"/>
              <Text fontSize="20" text="7"><With is="LocalizedTextStyle" profile="Tests/Large"/></Text>
            </Node>
            """).FindAllInChildren<Text>();
        var authoredFont = labels[0].Font;

        LocalizationService.SelectLocale("ru");
        // The second label has no key. Its style is refreshed by hand on the way into Russian, but
        // not on the way back, where the size must return by itself.
        labels[1].Node.Get<LocalizedTextStyle>().Refresh();
        Assert.Equal(("ИГРА", TypographyRouter.Current.display, 30f), (labels[0].Value, labels[0].Font, labels[1].FontSize));
        LocalizationService.SelectLocale("en");
        Assert.Equal(("PLAY", authoredFont, 20f), (labels[0].Value, labels[0].Font, labels[1].FontSize));
    }

    /// <summary>
    /// A brace without a known token, such as {n}, passes silently. An unknown token and an
    /// unclosed one both stay as written and together cost one warning.
    /// </summary>
    [Theory]
    [InlineData("{car:citizen}{character:vurov}: {n}", "CitizenVurov: {n}", 0)]
    [InlineData("{car:nothing} and {car:citizen", "{car:nothing} and {car:citizen", 1)]
    public void ReferencesBecomeNames(string text, string expanded, int warnings) =>
        Assert.Equal((expanded, warnings), (ContentLocalization.ResolveNames(text), Warnings.Count));

    /// <summary>
    /// Dark colours are lifted: channels of 00 come out as 73 while FF stays, so #FF0000 becomes
    /// #FF7373. The leading "the" is capitalised even in the middle of a line.
    /// </summary>
    [Fact]
    public void DialogueShowsNamesInTheirColoursAndWithFacesIfThereAreAny()
    {
        Assert.Equal("<nobr><color=#737373>The Owls</color></nobr> The Gone Citizen",
            ContentLocalization.Resolve("{team:owls:plural} {team:gone} {car:citizen}", null, rich: true));

        LocalizationService.SelectLocale("ru");
        // The id "First Run" and the line's "a1" together lead to the key "dialogue.first_run.a1".
        var (dialogue, line) = (new DialogueDefinition { id = "First Run" }, new DialogueLine { localizationId = "a1", text = "Hello" });
        var faces = new SpriteSheet { sprites = [new Sprite(Texture.White) { Name = "face_vurov" }] };
        Assert.Equal("Привет, <nobr><color=#FF7373>Vurov</color></nobr>", ContentLocalization.DialogueLineRich(dialogue, line, null));
        Assert.Contains("<sprite name=\"face_vurov\"><space=0.15em>Vurov", ContentLocalization.DialogueLineRich(dialogue, line, faces));
    }

    [Fact]
    public void APlayersNameIsMadeSafe()
    {
        // Angle brackets and the tab each become one question mark. The emoji, though two UTF-16
        // units, becomes one as well, and so does the lone surrogate; "#" is kept.
        Assert.Equal("?b?Mi?ka#??", UserTextFont.Prepare("<b>Mi\tka#😀\uD800"));
        Assert.Equal(64, UserTextFont.Prepare(new string('x', 70)).Length);
    }

    /// <summary>
    /// A key "ui.play" must sit in a field called UiPlay: each part between dots and underscores
    /// gets a capital. An empty part would throw at word[0].
    /// </summary>
    [Fact]
    public void EveryKeyIsNamedAfterItself() => Assert.All(typeof(LocKey).GetFields(), field => Assert.Equal(
        field.Name,
        string.Concat(((string)field.GetValue(null)).Split('.', '_').Select(word => char.ToUpperInvariant(word[0]) + word[1..]))));
}
