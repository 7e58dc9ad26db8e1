namespace Vantor.Tools;

/// <summary>What "./tool picture NAME:WHAT" can show.</summary>
public interface IPictureSubject : INamed
{
    /// <summary>A sample of what follows the colon, for the list of subjects.</summary>
    string Example { get; }

    /// <summary>The size when none is asked for.</summary>
    Int2 Size => new(540, 1080);

    /// <summary>
    /// Builds the scene in a fresh engine whose screen has the picture's size, and as a rule returns Pictures.Capture().
    /// A subject that does not exist is a <see cref="UsageException"/>.
    /// </summary>
    Texture Draw(string what, Arguments arguments);
}
