namespace Vantor.Places;

/// <summary>The lay-by above the town, behind the main menu and the screens that it leads to.</summary>
public sealed class MainMenuArea : PreRaceArea;
