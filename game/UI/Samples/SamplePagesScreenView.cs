using Vantor.UI.Framework;

namespace Vantor.UI.Samples;

/// <summary>The makers' model of a screen with pages: each is a section, and back walks through them before it leaves.</summary>
public sealed class SamplePagesScreenView : ScreenController, IRouteHost
{
    [Authored] Button nextButton;

    public override bool HasInternalBack => Navigator.SubViewDepth(GetType()) > 0;

    static MenuNavigator Navigator => MenuNavigator.Instance;

    public void ApplySubView(int subView, int param, bool back)
    {
        ShowOnly(Sections[subView]);
        SetInteractable(nextButton, subView < Sections.Count - 1);
    }

    protected override void OnBind() => BindButton(nextButton, () => Navigator.PushSubView(this, GetType(), Navigator.CurrentSubView + 1));

    protected override void OnShow() => ApplySubView(Navigator.CurrentSubView, 0, back: false);
}

public sealed class SamplePage : ScreenSection;
