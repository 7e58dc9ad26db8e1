/*
 * Runs PinSpacing on a few pins placed by hand and checks that their offsets settle without
 * flipping, sticking or trembling. Pins builds and registers them; Space then plays one frame,
 * spacing the whole set but settling only the pins it is given. Offsets carry over from frame to
 * frame, so the order of positions matters.
 */
using Vantor.UI.CityMap;

namespace Vantor.Tests.CityMap;

public sealed class PinSpacingTests : SceneTest
{
    readonly PinSpacing spacing = new();

    [Fact]
    public void APinBetweenTwoOthersStaysOnOneSideAsTheMapMovesByAHair()
    {
        PinPlace[] pins = Pins(3);
        (pins[0].Rest, pins[1].Rest) = (new Vector2(300f, 500f), new Vector2(500f, 500f));
        List<float> heights = [];
        for (int frame = 0; frame < 120; frame++)
        {
            // Neighbours 100 away are closer than two radii, 116, so the pin must dodge up or
            // down. Changing sides would break the limit of 20.
            pins[2].Rest = new Vector2(400f, 500f + 3f * MathF.Sin(frame / 4f));
            Space(pins[2]);
            heights.Add((pins[2].Rest + pins[2].Offset).Y);
        }
        Assert.InRange(heights[^1], 570f, 600f);
        Assert.True(heights.Skip(30).Max() - heights.Skip(30).Min() < 20f);
    }

    [Fact]
    public void APinThatAnotherPushedAsideAsItPassedComesBack()
    {
        PinPlace[] pins = Pins(2);
        pins[1].Rest = new Vector2(400f, 500f);
        for (int frame = 0; frame < 240; frame++)
        {
            // Passes the other pin and stops at 510, about 114 away. That is just under 116, so a
            // small offset remains.
            pins[0].Rest = new Vector2(MathF.Min(200f + 5f * frame, 510f), 530f);
            Space(pins[1]);
        }
        Assert.InRange(pins[1].Offset.Length(), 10f, 30f);
    }

    [Fact]
    public void APinComesBackBetweenTwoOthersThatLeaveNoWayThrough()
    {
        PinPlace[] pins = Pins(3);
        (pins[0].Rest, pins[1].Rest, pins[2].Rest) = (new Vector2(204f, 716f), new Vector2(150f, 551f), new Vector2(196f, 551f));
        foreach (PinPlace pin in pins) pin.Radius = 75f;
        // Pushes the pin aside with a neighbour on the edge, then moves that neighbour.
        pins[1].OnEdge = true;
        Space(pins[2]);
        (pins[1].OnEdge, pins[1].Rest) = (false, new Vector2(299f, 434f));
        for (int frame = 0; frame < 120; frame++) Space(pins[2]);
        Assert.InRange(pins[2].Offset.Length(), 5f, 30f);
    }

    [Fact]
    public void InACrowdAPinComesToRest()
    {
        PinPlace[] pins = Pins(4);
        foreach (var (pin, rest) in pins.Zip([new(0f, 634f), new(0f, 448f), new(62f, 587f), new Vector2(0f, 582f)]))
            (pin.OnEdge, pin.Radius, pin.Rest) = (rest.X == 0f, rest.X == 0f ? 58f : 70f, rest);
        Vector2 offset = default;
        for (int frame = 0; frame < 240; frame++)
        {
            // Taken before the last frame, so equality means complete standstill.
            offset = pins[3].Offset;
            Space(pins);
        }
        Assert.Equal(offset, pins[3].Offset);
    }

    PinPlace[] Pins(int count)
    {
        PinPlace[] pins = [.. Enumerable.Range(0, count).Select(static rank =>
            new PinPlace(new Node("pin").Rect(), new Node("pointer").Rect()) { Shown = true, Radius = 58f, Rank = rank })];
        foreach (PinPlace pin in pins) spacing.Add(pin);
        return pins;
    }

    void Space(params PinPlace[] moving)
    {
        spacing.SpacePins(new Rect(0f, 0f, 800f, 1000f));
        foreach (PinPlace pin in moving) pin.Settle(Time.Step);
    }
}
