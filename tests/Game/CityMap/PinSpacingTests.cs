using Vantor.UI.CityMap;

namespace Vantor.Tests.CityMap;

public sealed class PinSpacingTests : SceneTest
{
    [Fact]
    public void APinBetweenTwoOthersStaysOnOneSideAsTheMapMovesByAHair()
    {
        var spacing = new PinSpacing();
        PinPlace[] pins = [.. Enumerable.Range(0, 3).Select(static rank =>
            new PinPlace(new Node("pin").Rect(), new Node("pointer").Rect()) { Shown = true, Radius = 58f, Rank = rank })];
        foreach (PinPlace pin in pins) spacing.Add(pin);
        (pins[0].Rest, pins[1].Rest) = (new Vector2(300f, 500f), new Vector2(500f, 500f));
        List<float> heights = [];
        for (int frame = 0; frame < 120; frame++)
        {
            pins[2].Rest = new Vector2(400f, 500f + 3f * MathF.Sin(frame / 4f));
            spacing.SpacePins(new Rect(0f, 0f, 800f, 1000f));
            pins[2].Settle(Time.Step);
            heights.Add(pins[2].Stand!.Value.Y);
        }
        Assert.InRange(heights[^1], 570f, 600f);
        Assert.True(heights.Skip(30).Max() - heights.Skip(30).Min() < 20f);
    }
}
