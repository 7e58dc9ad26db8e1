/*
 * Runs ContentBuilder over a scratch content folder with a small recipe and checks when a source
 * is built again, taken over or left alone. Each test writes sources, builds into the folder
 * Built, then compares the counts of built and failed sources or reads an asset back. The helper
 * Build makes a new builder and a new recipe for every call, so neither object can carry knowledge
 * from one build to the next.
 */
namespace Vantor.Engine.Tests;

public sealed class ContentBuilderTests : SceneTest
{
    sealed class TitleRecipe : ContentRecipe
    {
        public override string Ending => ".title";
        public override string[] Code => [];
        public int Runs { get; private set; }
        public Action Meanwhile { get; set; } = () => { };

        public override void Build(ContentJob job)
        {
            Runs++;
            if (job.Text == "bad") job.Fault(1, "expected a title");
            // The text "borrow" takes the title from shared.part through the job, which gives the
            // asset a second input besides its own source.
            string title = job.Text == "borrow" ? job.ReadText("shared.part") : job.Text;
            // Runs once the title is taken and before the asset is written, so a test can change
            // the source in the middle of its own build.
            Meanwhile();
            job.Write(job.AssetPath, new SampleDefinition { title = title });
        }
    }

    string Built => Path.Combine(Scratch, "built");

    (int Built, int Failed) Build()
    {
        ContentBuilder.Result result = new ContentBuilder([new TitleRecipe()], ScratchContent, Built).Build();
        return (result.Built, result.Failed);
    }

    [Fact]
    public void OnlyWhatChangedIsBuiltAgain()
    {
        string first = WriteContent("A.title", "one");
        WriteContent("B.title", "borrow");
        WriteContent("shared.part", "old");
        Assert.Equal((2, 0), Build());
        Assert.Equal((0, 0), Build());

        // B.title itself stays as it was. The count of 1 shows that a file read through the job
        // counts as an input of B, and that A, which never read it, is left alone.
        WriteContent("shared.part", "new");
        Assert.Equal((1, 0), Build());
        Assert.Equal("new", ((SampleDefinition)AssetFile.Read(Path.Combine(Built, "B.asset"))).title);

        // One build has to notice both: the missing B.asset is made again, which gives the count
        // of 1, and A.asset goes because its source is gone. The listing takes in every file
        // directly in the folder, so bookkeeping must not lie there.
        File.Delete(Path.Combine(Built, "B.asset"));
        File.Delete(first);
        Assert.Equal((1, 0), Build());
        Assert.Equal(["B.asset"], Directory.GetFiles(Built).Select(Path.GetFileName));
    }

    [Fact]
    public void WhatIsEditedWhileItBuildsIsBuiltAgain()
    {
        WriteContent("A.title", "early");
        var recipe = new TitleRecipe { Meanwhile = () => WriteContent("A.title", "late") };
        Assert.Equal(1, new ContentBuilder([recipe], ScratchContent, Built).Build().Built);
        // The asset now says "early" and the source "late". This build changes nothing midway, and
        // it must find the asset out of date although the source was last written before the first
        // build ended.
        Assert.Equal((1, 0), Build());
        Assert.Equal("late", ((SampleDefinition)AssetFile.Read(Path.Combine(Built, "A.asset"))).title);
    }

    [Fact]
    public void AFaultySourceFailsEveryTimeAndSparesTheOthers()
    {
        WriteContent("A.title", "bad");
        WriteContent("B.title", "good");
        Assert.Equal((1, 1), Build());
        // The good source is up to date and adds nothing, while the bad one is tried and reported
        // again: a failure is not remembered as done.
        Assert.Equal((0, 1), Build());
        Assert.All(TakeErrors(), error => Assert.Equal("A.title(1): expected a title", error));
    }

    [Fact]
    public void ADamagedAssetIsBuiltAgain()
    {
        WriteContent("A.title", new string('x', 100_000));
        Build();
        string asset = Path.Combine(Built, "A.asset");
        byte[] sound = File.ReadAllBytes(asset);
        // Half the text cut off, the last byte inverted at full length, and an empty file. The
        // second would pass a check of the length alone. Each must lead back to the very same
        // bytes, so building has to give equal output for equal input.
        foreach (byte[] damaged in (byte[][])[sound[..^50_000], [.. sound[..^1], (byte)~sound[^1]], []])
        {
            File.WriteAllBytes(asset, damaged);
            Assert.Equal((1, 0), Build());
            Assert.Equal(sound, File.ReadAllBytes(asset));
        }
    }

    [Fact]
    public void AnotherCheckoutLendsOnlyWhatItMadeFromTheSameText()
    {
        WriteContent("A.title", "same");
        WriteContent("B.title", "old");
        Build();
        WriteContent("B.title", "new");
        var recipe = new TitleRecipe();
        string second = Path.Combine(Scratch, "second");
        // Built holds A made from "same" and B made from "old", while B's source now says "new". A
        // can be lent, so the recipe runs once, for B.
        new ContentBuilder([recipe], ScratchContent, second) { Lenders = [Built] }.Build();

        string TitleOf(string name) => ((SampleDefinition)AssetFile.Read(Path.Combine(second, name + ".asset"))).title;
        Assert.Equal((1, "same", "new"), (recipe.Runs, TitleOf("A"), TitleOf("B")));
    }
}
