/*
 * Checks how JSON files become definition objects: which values they keep, how they refer to each
 * other, and what is reported when a file is wrong. The tests write files into scratch content and
 * load them through Assets; the helper Load writes its text to Samples/One.json. Mistakes in a
 * file are collected and not thrown, so a test takes them with TakeErrors and can still examine
 * the object that came back.
 */
namespace Vantor.Engine.Tests;

public sealed class DefinitionTests : SceneTest
{
    SampleDefinition Load(string json)
    {
        WriteContent("Samples/One.json", json);
        return Assets.Load<SampleDefinition>("Samples/One");
    }

    [Fact]
    public void ADefinitionHoldsOnlyWhatDiffersAndIsShared()
    {
        // One and Two name each other, so the loader has to hand out One while it is still being
        // filled. Otherwise one.other.other would be a second object, or loading would not end.
        WriteContent("Samples/Two.json", """{ "other": "Samples/One" }""");
        SampleDefinition one = Load("""
            { // a comment
              "grade": "High", "tint": "#FF000080", "offset": [1, 2, 3], "limit": 4, "tuning": { "grip": 0.5 },
              "steps": [{ "power": 7 }], "table": { "a": [1, 2] }, "other": "Samples/Two",
            }
            """);
        // The file leaves out count, so it keeps the 3 of its initializer, and Name comes from the
        // file name.
        Assert.Equal(("One", 3, SampleGrade.High, new Vector3(1, 2, 3), 4f), (one.Name, one.count, one.grade, one.offset, one.limit));
        // The power of 5 shows that the nested record is filled in place: the file gives only
        // grip, and a newly made SampleTuning would have a power of 2.
        Assert.Equal((0.5f, 5f, 7f, 2f), (one.tuning.grip, one.tuning.power, one.steps[0].power, one.table["a"][1]));
        Assert.Same(one, one.other.other);
        Assert.Equal([one, one.other], Assets.LoadAll<SampleDefinition>("Samples"));
    }

    [Theory]
    [InlineData("\"count\": 1.5", "SampleDefinition.count: expected a whole number")]
    [InlineData("\"grade\": \"Mid\"", "expected one of Low, High")]
    [InlineData("\"offset\": [1, 2]", "expected a Vector3")]
    [InlineData("\"cuont\": 1", "no field \"cuont\"")]
    [InlineData("\"count\": {}", "expected a whole number")]
    [InlineData("\"other\": \"Samples/Nothing\"", "no SampleDefinition \"Samples/Nothing\"")]
    [InlineData("\"count\" 1", "Expected a ':'")]
    public void AMistakeNamesFileLineAndWhatWasExpected(string line, string expected)
    {
        SampleDefinition sample = Load($"{{\n  \"title\": \"kept\",\n  {line}\n}}");
        string error = Assert.Single(TakeErrors());
        Assert.StartsWith("Samples/One.json(3): ", error);
        Assert.Contains(expected, error);
        // In every row count keeps its initial 3, so a value that is refused, like 1.5, is not
        // rounded or set to zero.
        Assert.Equal(3, sample.count);
    }

    [Fact]
    public void WhatIsMissingOrOfAnotherKindAnswersNone()
    {
        Load("{}");
        Assert.Null(Assets.Load<SampleDefinition>("Samples/Nothing"));
        Assert.Null(Assets.Load<SampleDefinition>("../outside"));
        Assert.Null(Assets.Load<Template>("Samples/One"));
    }

    /// <summary>A package unpacked over an older one lies among definitions that the new version has dropped.</summary>
    [Fact]
    public void OfAListedFolderOnlyTheListedFilesCount()
    {
        WriteContent("Samples/New.json", """{ "title": "new" }""");
        WriteContent("Samples/Dropped.json", """{ "title": "dropped" }""");
        Assert.Equal(2, Assets.LoadAll<SampleDefinition>("Samples").Length);
        // Without a list both files counted. Once it exists, Dropped.json is left out although it
        // still lies in the folder and was loaded a moment ago.
        WriteContent(Assets.ListOfFiles, "Samples/New.json\n");
        Assert.Equal("new", Assert.Single(Assets.LoadAll<SampleDefinition>("Samples")).title);
    }

    /// <summary>
    /// Enum.Parse would take "7" even though no member has that value, so numbers need a check of
    /// their own.
    /// </summary>
    [Theory]
    [InlineData("""{ "grade": 7 }""", "expected one of Low, High")]
    [InlineData("""{ "grade": "Low High" }""", "expected one of Low, High")]
    [InlineData("""{ "title": "Café" }""", "expected text in UTF-8")]
    public void WhatOnlyLooksRightIsReported(string json, string expected)
    {
        // Writes the bytes anew in Latin-1, where é is the single byte E9. Followed by a quotation
        // mark, that is not valid UTF-8. The other two rows are plain ASCII and come out the same
        // in both encodings.
        File.WriteAllText(WriteContent("Odd.json", ""), json, System.Text.Encoding.Latin1);
        Assert.Equal(SampleGrade.Low, Assets.Load<SampleDefinition>("Odd").grade);
        Assert.Contains(expected, Assert.Single(TakeErrors()));
    }

    sealed class OtherDefinition : Asset
    {
        public float weight;
    }

    [Fact]
    public void AskingForTheWrongClassSpoilsNothing()
    {
        WriteContent("Mixed/Heavy.json", """{ "weight": 9 }""");
        WriteContent("Mixed/Titled.json", """{ "title": "a", "count": 2 }""");
        // The folder also holds Titled.json, whose fields do not fit this class. A search through
        // a folder passes over it without an error.
        Assert.Equal(9f, Assert.Single(Assets.LoadAll<OtherDefinition>("Mixed")).weight);
        Assert.Empty(TakeErrors());

        // Asking for the file by name does report the mismatch. That failed attempt must not
        // settle its class: it still loads as a SampleDefinition afterwards, and from then on the
        // other class answers null.
        Assets.Load<OtherDefinition>("Mixed/Titled");
        Assert.NotEmpty(TakeErrors());
        SampleDefinition titled = Assets.Load<SampleDefinition>("Mixed/Titled");
        Assert.Equal("a", titled.title);
        Assert.Null(Assets.Load<OtherDefinition>("Mixed/Titled"));
        Assert.Same(titled, Assert.Single(Assets.LoadAll<SampleDefinition>("Mixed")));
    }
}
