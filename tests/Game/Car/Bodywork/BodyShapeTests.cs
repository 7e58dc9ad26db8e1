/*
 * Follows a body's shape through saving, loading and refusal, and checks the price of reshaping. A
 * body starts cold, without a state; Warmed gives it one, and Pull then moves all its controls by
 * a share of their limits and flushes the result to the car. TryEncode and Apply carry the shape
 * as text from one car to another, while Codec is tested directly on the bytes beneath. Refused
 * data must leave a known state behind: unchanged in Codec, stock in LoadOrStock.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

/// <summary>A body's shape and its stored form.</summary>
public class BodyShapeTests : SceneTest
{
    readonly Node car;

    public BodyShapeTests() => car = Assets.Load<Template>("CarModels/Citizen").Instantiate();

    Resident Warmed()
    {
        Resident body = BodySculptApplicator.Find(car);
        Assert.True(BodySculptApplicator.Warm(body));
        return body;
    }

    /// <summary>
    /// A share of 1 puts each control right at its positive limit, and 1.5 goes half as far again
    /// beyond it. The body must be warm, as State is null before that.
    /// </summary>
    static void Pull(Resident body, float share)
    {
        var values = new Vector4[RigAsset.Capacity];
        foreach (var (i, control) in body.Rig.controls.Index()) values[i] = new Vector4(control.positiveRadius * share, 0);
        body.State.Replace(values);
        // Replace changes only the state's values; the flush comes before anything on the car is
        // compared.
        body.Binding.Flush();
    }

    [Fact]
    public void AShapeIsWornAgainAsItWasSaved()
    {
        Resident body = Warmed();
        Vector3 plate = car.FindDescendant("FrontPlate").Position;
        Pull(body, .7f);
        Assert.NotEqual(plate, car.FindDescendant("FrontPlate").Position);
        Assert.True(BodySculptApplicator.TryEncode(body, out string text));
        // The text holds rounded numbers, so this state is rounded the same way before the two are
        // compared exactly.
        body.State.SnapToWirePrecision();
        Vector4[] worn = [.. body.State.Values];

        Node other = Assets.Load<Template>("CarModels/Citizen").Instantiate();
        Resident again = BodySculptApplicator.Apply(other, text);
        Assert.Equal(worn, again.State.Values.ToArray());
        Assert.True(again.PartRenderers[0].Material.IsKeywordOn(RenderBinding.FourKeyword));
        // Each car needs materials of its own, or the shape of one would show on the other.
        Assert.False(ReferenceEquals(body.PartRenderers[0].Material, again.PartRenderers[0].Material));

        BodySculptApplicator.Apply(other, "");
        Assert.False(again.IsWarm);
        Assert.False(again.PartRenderers[0].Material.IsKeywordOn(RenderBinding.FourKeyword));
        Assert.Equal(plate, other.FindDescendant("FrontPlate").Position);
    }

    [Fact]
    public void LampsKeepTheShapeWhenAnAnimationComesAndGoes()
    {
        Resident body = Warmed();
        Pull(body, .7f);
        // Both putting a light weave on and going back to stock must leave the shape switched on
        // in every material of the parts.
        foreach (var weave in (LightWeaveCustomization[])[new(new("spark", ""), new("chevron", "")), LightWeaveCustomization.Stock])
        {
            CarVisualCustomizationApplicator.ApplyLightWeave(car.Get<CarController_V2>(), weave);
            Assert.All(body.PartRenderers.SelectMany(part => part.Materials),
                material => Assert.Equal(1f, material.Properties.GetFloat(RenderBinding.EnabledId)));
        }
    }

    [Fact]
    public void ACarInItsFactoryShapeStaysCold()
    {
        Resident body = BodySculptApplicator.Apply(car, " ");
        Assert.False(body.IsWarm);
        Assert.Null(body.State);
    }

    [Fact]
    public void DamagedRecordsAreRefusedAndChangeNothing()
    {
        Resident body = Warmed();
        Pull(body, .5f);
        byte[] good = new byte[Codec.LargestRecord];
        Assert.True(Codec.TryWrite(body.State, good, 0, out int length));
        uint version = body.State.ChangeVersion;
        var scratch = new Vector4[RigAsset.Capacity];

        DecodeResult Read(Action<byte[]> damage, int by = 0, bool signAgain = false)
        {
            // A spare byte follows the record, so that a length of one too many can be read
            // without leaving the array.
            byte[] bytes = [.. good, 0];
            damage(bytes);
            int at = length - 4;
            // The last four bytes are the checksum. Signing again lets the damage get past it, so
            // that the checks behind it have to refuse.
            if (signAgain) Codec.U32(bytes, ref at, Codec.Crc32(bytes, 0, length - 4));
            return Codec.TryRead(bytes, 0, length + by, body.State, scratch);
        }
        Assert.Equal(DecodeResult.BufferSize, Codec.TryRead(good, 0, 35, body.State, scratch));
        // Offset 10 with the full length would run past the end of the array.
        Assert.Equal(DecodeResult.BufferSize, Codec.TryRead(good, 10, good.Length, body.State, scratch));
        Assert.Equal(DecodeResult.Header, Read(bytes => { }, by: 1));
        Assert.Equal(DecodeResult.Header, Read(bytes => bytes[0]++));
        Assert.Equal(DecodeResult.Header, Read(bytes => bytes[28] = 1));
        Assert.Equal(DecodeResult.RigMismatch, Read(bytes => bytes[12]++));
        Assert.Equal(DecodeResult.Checksum, Read(bytes => bytes[40] ^= 4));
        Assert.Equal(DecodeResult.InvalidState, Read(bytes => (bytes[32], bytes[33]) = (0, 0x80), signAgain: true));
        // None of the refusals above may count as a change; the one good read at the end raises
        // the version by exactly one.
        Assert.Equal(version, body.State.ChangeVersion);
        for (int cut = 0; cut < length; cut++) Assert.NotEqual(DecodeResult.Ok, Codec.TryRead(good, 0, cut, body.State, scratch));
        Assert.Equal(DecodeResult.Ok, Read(bytes => { }));
        Assert.Equal(version + 1, body.State.ChangeVersion);
    }

    [Fact]
    public void HostileTextsLeaveAStockCarAndAreReportedOnce()
    {
        Resident body = Warmed();
        string[] hostile = ["####", new string('A', 10_000_000), "QktTMQ==", Convert.ToBase64String(new byte[420])];
        foreach (string text in hostile)
        {
            // Pulled again before each text, so that a stock body is the work of LoadOrStock and
            // not left over from the last round.
            Pull(body, .5f);
            Assert.NotEqual(DecodeResult.Ok, BodySculptApplicator.LoadOrStock(body, text));
            Assert.True(body.State.IsStock);
        }
        // Four texts are refused, but only one error is logged.
        Assert.Single(TakeErrors(), error => error.Contains("[Body Sculpt]"));
    }

    [Fact]
    public void AShapeBeyondTheLimitsIsNeverStored()
    {
        Resident body = Warmed();
        Pull(body, 1.5f);
        Assert.False(BodySculptApplicator.TryEncode(body, out string text));
        Assert.Equal("", text);
        Assert.Single(TakeErrors());
    }

    /// <summary>
    /// Going back or staying costs nothing. The charge is not simply proportional: at 17500 for the
    /// full range, a step of .0001 would cost 1.75, yet it costs 50.
    /// </summary>
    [Theory]
    [InlineData(.2f, .2f, 0)]
    [InlineData(.2f, .2001f, 50)]
    [InlineData(0, 1, 17500)]
    [InlineData(.5f, .25f, 0)]
    public void OnlyGoingFurtherCosts(float paid, float target, int silver) =>
        Assert.Equal(silver, BodySculptCost.Charge(paid, target));
}
