using System.Numerics;

namespace VantorUtils;

/// <summary>One scratch list for each kind of value, handed out empty. It is yours until somebody asks for the same kind. Main thread only.</summary>
public static class TempValuePool
{
    public static List<string> GetTmpStringList() => Scratch<string>.Empty();

    public static List<uint> GetTmpUintList() => Scratch<uint>.Empty();

    public static List<int> GetTmpIntList() => Scratch<int>.Empty();

    public static List<float> GetTmpFloatList() => Scratch<float>.Empty();

    public static List<object> GetTmpObjectList() => Scratch<object>.Empty();

    public static List<Vector3> GetTmpVector3List() => Scratch<Vector3>.Empty();

    private static class Scratch<T>
    {
        private static readonly List<T> List = new(10);

        public static List<T> Empty()
        {
            List.Clear();
            return List;
        }
    }
}
