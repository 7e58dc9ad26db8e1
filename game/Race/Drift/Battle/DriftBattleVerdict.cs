namespace Vantor.Race;

/// <summary>What the player reads after an attempt, and what they may do next.</summary>
public readonly record struct DriftBattleVerdict(
    string Result, Color Colour, bool Won, string Scores, string Facts, bool CanWatch, bool CanRetry, string RetryText);
