/*
 * Walks a paragraph once, writing explicit levels to levelsBuffer and the classes after overrides
 * to classes. The top of the stack is the level and override in force; openers push and closers
 * pop. An opener that finds no room is counted instead, so that its closer lowers the count and
 * leaves the real entries alone. PushIsolate reads matchingIsolateBuffer, which must be filled
 * beforehand.
 */
using static Vantor.Localization.Shaping.BidiClass;

namespace Vantor.Localization.Shaping;

// X1 to X8: the levels that embeddings, overrides and isolates ask for. An override leaves tabs and isolates their class.
sealed partial class BidiResolver
{
    readonly record struct EmbeddingState(byte Level, BidiClass? Override, bool IsIsolate);

    /// <summary>
    /// A push raises the level by at least one, up to 125, so the paragraph's entry and the pushed
    /// ones fit.
    /// </summary>
    readonly EmbeddingState[] embeddingStack = new EmbeddingState[BidiEngine.MaxExplicitLevel + 2];
    int top, overflowIsolates, overflowEmbeddings;

    void SetExplicitLevels(BidiParagraph paragraph)
    {
        (top, overflowIsolates, overflowEmbeddings) = (0, 0, 0);
        embeddingStack[0] = new EmbeddingState(paragraph.baseLevel, null, false);
        for (int i = paragraph.startIndex; i <= paragraph.endIndex; i++)
        {
            BidiClass kind = classes[i];
            if (kind == PopDirectionalFormat) PopEmbedding();
            if (kind == PopDirectionalIsolate) PopIsolate();
            // Set after the pops and before the pushes, so an isolate's opener and its matching
            // closer both get the level outside it.
            levelsBuffer[i] = embeddingStack[top].Level;

            if (kind is LeftToRightEmbedding or RightToLeftEmbedding or LeftToRightOverride or RightToLeftOverride) PushEmbedding(kind);
            // Leans on the order of BidiClass: the embeddings, the overrides and their pop have to
            // stand together. As boundary neutrals they are left out of the sequences.
            if (kind is >= LeftToRightEmbedding and <= PopDirectionalFormat) classes[i] = BoundaryNeutral;
            else if (OpensIsolate(kind)) PushIsolate(i, paragraph.endIndex);
            else if (kind is not (BoundaryNeutral or ParagraphSeparator or SegmentSeparator or PopDirectionalIsolate))
                classes[i] = embeddingStack[top].Override ?? kind;
        }
    }

    void PushEmbedding(BidiClass kind)
    {
        BidiClass direction = kind is RightToLeftEmbedding or RightToLeftOverride ? RightToLeft : LeftToRight;
        bool pushed = TryPush(direction, kind is LeftToRightOverride or RightToLeftOverride ? direction : null, isIsolate: false);
        if (!pushed && overflowIsolates == 0) overflowEmbeddings++;
    }

    void PushIsolate(int position, int paragraphEnd)
    {
        int end = matchingIsolateBuffer[position] == Unmatched ? paragraphEnd : matchingIsolateBuffer[position];
        BidiClass direction = originals[position] switch
        {
            LeftToRightIsolate => LeftToRight,
            RightToLeftIsolate => RightToLeft,
            _ => DirectionOf(FirstStrongLevel(position + 1, end)),
        };
        if (!TryPush(direction, null, isIsolate: true)) overflowIsolates++;
    }

    bool TryPush(BidiClass direction, BidiClass? overriding, bool isIsolate)
    {
        int level = embeddingStack[top].Level + 1;
        // A level of the wrong direction is skipped: from level 1, right to left gives 3 and left
        // to right 2.
        if (DirectionOf(level) != direction) level++;
        // The counters matter besides the limit: at level 124 a left-to-right push needs 126 and
        // overflows, and a right-to-left one inside it would fit at 125 but must fail too.
        if (level > BidiEngine.MaxExplicitLevel || overflowIsolates > 0 || overflowEmbeddings > 0) return false;
        embeddingStack[++top] = new EmbeddingState((byte)level, overriding, isIsolate);
        return true;
    }

    /// <summary>
    /// Stops at an isolate's entry, so a stray pop can't close an embedding that was opened outside
    /// the isolate.
    /// </summary>
    void PopEmbedding()
    {
        if (overflowIsolates > 0) return;
        if (overflowEmbeddings > 0) overflowEmbeddings--;
        else if (top > 0 && !embeddingStack[top].IsIsolate) top--;
    }

    void PopIsolate()
    {
        if (overflowIsolates > 0)
        {
            overflowIsolates--;
            return;
        }
        int isolate = top;
        while (isolate > 0 && !embeddingStack[isolate].IsIsolate) isolate--;
        // Drops the isolate together with the embeddings left open inside it, counted ones too.
        // With no isolate on the stack, the closer changes nothing.
        if (isolate > 0) (top, overflowEmbeddings) = (isolate - 1, 0);
    }
}
