namespace Vantor.Engine;

/// <summary>Keys by their place on the keyboard, numbered as USB keyboards report them.</summary>
public enum Key
{
    A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
    Enter, Escape, Backspace, Tab, Space,
    F1 = 58, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, PrintScreen,
    Home = 74, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
    Mute = 127, VolumeUp, VolumeDown,
    LeftControl = 224, LeftShift, LeftAlt, LeftSystem, RightControl, RightShift, RightAlt, RightSystem,
}

/// <summary>Gamepad buttons; the four face buttons by their place.</summary>
public enum PadButton
{
    South, East, West, North, Back, Guide, Start, LeftStick, RightStick, LeftShoulder, RightShoulder, Up, Down, Left, Right, Share,
}

/// <summary>Sticks run from -1 to 1, right and up positive; triggers from 0 to 1.</summary>
public enum PadAxis { LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger }
