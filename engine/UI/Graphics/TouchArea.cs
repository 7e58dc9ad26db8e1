namespace Vantor.Engine.UI;

/// <summary>Catches touches on its rect and draws nothing, which a clear image would do at the cost of filling every pixel.</summary>
public sealed class TouchArea : Graphic
{
    public TouchArea() => Touchable = true;

    protected override void BuildMesh(UiMesh mesh)
    {
    }
}
