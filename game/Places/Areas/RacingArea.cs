using Vantor.Environment;

namespace Vantor.Places;

/// <summary>Stands behind the screens of a race. It has no set: the road is seen through the race's own camera.</summary>
public sealed class RacingArea : MenuArea
{
    public override Camera AreaCamera => (areaCamera.OrNull() ?? Camera.Main)!;

    protected override bool UsesGameplayCamera => true;

    public void SetFarPlane(float metres) => AreaCamera?.far = metres;
}
