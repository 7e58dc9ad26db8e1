using Vantor.App;

namespace Vantor.Tests.App;

public class CodeWarmupTests
{
    [Fact]
    public void WhatWasRecordedIsStillThere()
    {
        var (compiled, missed) = CodeWarmup.Compile(Assets.Load<DataAsset>(CodeWarmup.Path).Text);
        Assert.True(missed < compiled / 10, $"{missed} of {compiled + missed} methods are gone: record them again with ./tool code");
    }
}
