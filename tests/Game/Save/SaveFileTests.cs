/*
 * Checks which bytes decode to a save, which faults in the decoded tree are repaired, and which
 * make it invalid. Most tests wrap a payload with the inherited Generation, pass it to
 * SaveSerializer.Decode and look at the error, the repair or the payload that comes out. Tests
 * that need the live save change Data and reopen the folder through Restart, so that the result is
 * read from disk. The money, car and part faults go straight to SaveValidator on a tree built in
 * memory.
 */
using Vantor.Story;

namespace Vantor.Tests.Save;

public sealed class SaveFileTests : SaveTest
{
    /// <summary>
    /// A key is both the name of a test case and the exact summary expected from the validator, so
    /// a change of wording there must be made here too. The changes are applied to a tree that
    /// already owns a car with instance id a, which is why one sold car with that id is enough for
    /// a duplicate.
    /// </summary>
    static readonly Dictionary<string, Action<PlayerSaveData>> Faults = new()
    {
        ["negative Gold -1"] = data => data.club.gold = -1,
        ["negative Silver -5"] = data => data.story.cash = -5,
        ["duplicate car instance id a (sold)"] = data => data.story.soldCars.Add(new() { car = new() { instanceId = "a" } }),
        ["slot Rim/0 on car a is occupied twice"] = data => data.story.ownedItems = [Rim("x", "a"), Rim("y", "a")],
        ["duplicate item instance id x"] = data => data.story.ownedItems = [Rim("x", ""), Rim("x", "")],
        ["duplicate performance entry k"] = data => data.performance.cars = [new() { carId = "k" }, new() { carId = "k" }],
        ["non-finite customization value on k"] =
            data => data.garageCustomization.cars = [new() { carId = "k", slots = [new() { floatValue = float.NaN }] }],
    };

    public static TheoryData<string> FaultNames => [.. Faults.Keys];

    [Fact]
    public void AFullCareerComesBackAsItWasWritten()
    {
        PreparedSaves.Apply(PreparedSaves.Late);
        string written = SaveSerializer.Serialize(Data);
        // Two empty saves would also compare equal, so the count shows that there was a career to
        // bring back.
        Assert.Equal(4, Data.story.ownedCars.Count);
        Assert.Equal(written, SaveSerializer.Serialize(Restart().Root));
    }

    [Fact]
    public void NoNameThatAPlayerCanTypeStopsTheSave()
    {
        // The last character is half of a surrogate pair, which has no UTF-8 form and returns as
        // U+FFFD. The quote, backslash, line break and whole emoji before it must come back
        // unchanged.
        Data.profile.displayName = "\"峠\\<\n🚗\ud83d";
        Assert.True(Live.Commit(SaveReason.Profile));
        Assert.Equal("\"峠\\<\n🚗\ufffd", Restart().Root.profile.displayName);
    }

    [Fact]
    public void TheStoredNamesAndTheirOrderStayAsPlayersHaveThem()
    {
        var tree = System.Text.Json.Nodes.JsonNode.Parse(SaveSerializer.Serialize(new PlayerSaveData())).AsObject();
        Assert.Equal(
            ["profile", "story", "garageCustomization", "performance", "club", "rimShop", "records", "onboarding", "stats"],
            tree.Select(section => section.Key));
        // The text fixes the names, order and defaults of this section, while the story is held
        // only by its number of properties. A property added to the story changes the 61.
        Assert.Equal("""{"gold":0,"permanentEntitlementIds":[],"appliedVerifiedGrantIds":[]}""", tree["club"].ToJsonString());
        Assert.Equal(61, tree["story"].AsObject().Count);
    }

    [Fact]
    public void NoCutAndNoFlippedBitEverYieldsAnotherTree()
    {
        byte[] file = Generation(cash: 1234);
        string payload = SaveSerializer.Decode(file).PayloadJson;
        // The loop ends one byte short of the whole file, so each true prefix, the empty one
        // included, has to be refused.
        for (int length = 0; length < file.Length; length++) Assert.False(SaveSerializer.Decode(file[..length]).Ok);
        for (int bit = 0; bit < file.Length * 8; bit++)
        {
            byte[] damaged = [.. file];
            damaged[bit / 8] ^= (byte)(1 << (bit % 8));
            // A flipped bit may go unnoticed in the header, so decoding may succeed, but then the
            // payload must be the same text.
            if (SaveSerializer.Decode(damaged) is { Ok: true } decoded) Assert.Equal(payload, decoded.PayloadJson);
        }
    }

    [Theory]
    [InlineData("""{"club":{"gold":-3}}""", "invalid: negative Gold -3")]
    [InlineData("""{"club":[""", "json: ")]
    [InlineData("null", "json: empty root")]
    public void ASoundContainerWithAnUnsoundTreeIsCorrupt(string payload, string error) =>
        Assert.StartsWith(error, SaveSerializer.Decode(Generation(payload)).Error);

    [Fact]
    public void AStreamThatInflatesBeyondItsStatedSizeIsRefused()
    {
        SaveSerializer.TryReadHeader(Generation("{}  "), out var envelope, out int offset, out _);
        // The stream still inflates to four characters. A reader that stopped at the stated two
        // would see a well-formed {} and miss the mismatch.
        envelope.uncompressedPayloadBytes = 2;
        byte[] file = SaveSerializer.Assemble(envelope, Generation("{}  ").AsSpan(offset));
        Assert.Equal("payload length mismatch", SaveSerializer.Decode(file).Error);
    }

    [Theory]
    [InlineData("""{"story":{"ownedItems":[{"instanceId":"x","fittedCarInstanceId":"gone"}]}}""", "1 fitted part(s) without their car")]
    [InlineData("""{"stats":{"wallHits":-1,"topSpeedKmh":"NaN"},"profile":null}""", "invalid stats total")]
    [InlineData("""{"records":{"timed":[null,{"seconds":80}]}}""", "non-finite timed record")]
    public void SmallFaultsAreRepairedAndWrittenBack(string payload, string repairedFrom)
    {
        Assert.Equal(repairedFrom, SaveSerializer.Decode(Generation(payload)).RepairedFrom);
        File.WriteAllBytes(Live.MainPath, Generation(payload));
        // Generation writes revision 40, so 41 means that the repaired tree was saved as one
        // further commit.
        Assert.Equal(41, Restart().Head.revision);
        Assert.Contains("save_load_repaired LoadedMain", Reports);
        Assert.False(SaveSerializer.Decode(File.ReadAllBytes(Live.MainPath)).Repaired);
    }

    [Theory]
    [MemberData(nameof(FaultNames))]
    public void FaultsInMoneyCarsOrPartsAreNeverRepaired(string fault)
    {
        var data = new PlayerSaveData { story = { ownedCars = [new() { instanceId = "a", carId = "Citizen" }] } };
        Faults[fault](data);
        // The validator was free to repair, so a fault that is still its summary was not repaired.
        Assert.Equal(fault, SaveValidator.ValidateWithRepairs(data, out _, out _, out _).Summary);
    }

    /// <summary>
    /// The slot is left at its default, so two rims on one car meet in slot 0.
    /// </summary>
    static OwnedItemData Rim(string id, string car) => new() { instanceId = id, fittedCarInstanceId = car };
}
