using Vantor.Car.Preview;
using Vantor.UI.Stores;

namespace Vantor.UI.Popups;

/// <summary>How the player may close a popup without one of its buttons.</summary>
[Flags]
public enum PopupDismissal { None = 0, Backdrop = 1, BackButton = 2, BackdropOrBackButton = 3 }

public enum PopupCloseReason { Code, Button, Backdrop, BackButton, ServiceDestroyed }

/// <summary>What one popup shows, and how it may be left.</summary>
public sealed class PopupRequest(
    string title,
    string? message,
    IReadOnlyList<PopupButtonDefinition>? buttons = null,
    PopupInputDefinition? input = null,
    PopupDismissal dismissal = PopupDismissal.BackdropOrBackButton,
    Template? contentPrefab = null,
    int defaultButtonIndex = 0,
    Action<PopupCloseReason>? closed = null,
    object? payload = null,
    UiRect? anchor = null,
    Action<string>? linkClicked = null)
{
    public string Title { get; } = title ?? "";
    public string Message { get; set; } = message ?? "";
    public IReadOnlyList<PopupButtonDefinition> Buttons { get; } = buttons ?? [];
    public PopupInputDefinition? Input { get; } = input;
    public PopupDismissal Dismissal { get; } = dismissal;

    /// <summary>A template with a <see cref="PopupContentView"/> on its root; without one the service picks a plain kind.</summary>
    public Template? ContentPrefab { get; } = contentPrefab;

    /// <summary>The button that Enter presses.</summary>
    public int DefaultButtonIndex { get; } = defaultButtonIndex;

    /// <summary>Called once, when the popup has faded away.</summary>
    public Action<PopupCloseReason>? Closed { get; } = closed;

    /// <summary>The model for the caller's own content view.</summary>
    public object? Payload { get; } = payload;

    /// <summary>The control that the popup opens beside. Such a popup has no backdrop and closes on any tap outside it.</summary>
    public UiRect? Anchor { get; } = anchor;

    public Action<string>? LinkClicked { get; } = linkClicked;

    /// <summary>The button that the system's back presses; without one, back only closes the popup.</summary>
    public int? BackButtonIndex { get; init; }

    /// <summary>The path of the sprite on its frame; without one, a plain popup shows what kind it is.</summary>
    public string? Sign { get; init; }

    /// <summary>What a plain popup speaks of, the best first; it stands above the message.</summary>
    public IReadOnlyList<ClubRewardVisual> Items { get; init; } = [];

    /// <summary>The same for a car.</summary>
    public CarPreviewRequest? Photo { get; init; }
}
