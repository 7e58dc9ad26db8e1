namespace Vantor.Engine;

/// <summary>Authored data with its line, the same whether it was written as JSON or XML: a text, a list or a record.</summary>
internal sealed class DataNode(int line)
{
    public int Line => line;
    public string? Text { get; init; }
    public List<DataNode>? Items { get; init; }
    public List<(string Name, DataNode Value)>? Members { get; init; }

    public bool IsNull => Text == null && Items == null && Members == null;

    public static DataNode Record(int line) => new(line) { Members = [] };

    public DataNode? Member(string name) => Members?.Find(member => member.Name == name).Value;
}
