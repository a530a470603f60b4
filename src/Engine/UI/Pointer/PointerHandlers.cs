namespace Fablet.Engine;

// Each kind goes to every enabled component of the object that handles it; if there is none, to the nearest object above that has one.

public interface IPointerDown
{
    void OnPointerDown(PointerEvent pointer);
}

/// <summary>Goes to the object that got the press, wherever the pointer is now; also when a drag takes the press away.</summary>
public interface IPointerUp
{
    void OnPointerUp(PointerEvent pointer);
}

public interface IPointerClick
{
    void OnPointerClick(PointerEvent pointer);
}

/// <summary>Told at the press, before it is known whether it becomes a drag.</summary>
public interface IPointerPotentialDrag
{
    void OnPotentialDrag(PointerEvent pointer);
}

public interface IPointerBeginDrag
{
    void OnBeginDrag(PointerEvent pointer);
}

/// <summary>Without this one an object gets no drag at all.</summary>
public interface IPointerDrag
{
    void OnDrag(PointerEvent pointer);
}

public interface IPointerEndDrag
{
    void OnEndDrag(PointerEvent pointer);
}

public interface IPointerScroll
{
    void OnScroll(PointerEvent pointer);
}
