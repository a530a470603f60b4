/*
 * Names the HTTP methods that a request can carry, by number.
 */
namespace Tamberly.Beaconry.ServerClient;

/// <summary>Stored by value.</summary>
public enum PushHttpMethod
{
    Get = 0,
    Post = 1,
    Put = 2,
    Patch = 3,
    Delete = 4,
}
