namespace Vantor.UI;

/// <summary>The sorting orders of the game's canvases: later ones draw on top and get touches first.</summary>
public static class CanvasOrder
{
    public const int Menu = 10;
    public const int SteeringWheel = 11;
    public const int RadioCard = 19500;
    public const int Rewards = 20000;
    public const int Dialogue = 28500;
    public const int Tutorial = 30000;
    public const int RaceBanner = 30500;
    public const int Held = 30600;
    public const int LetterKeys = 30650;
    public const int KeyCursor = 30700;
    public const int InputBlocker = 31000;
    public const int Wipe = 31500;
    public const int Eyecatch = 31600;
    public const int Fade = 32000;
    public const int Boot = 32767;
}
