/*
 * Gives records such as StoryIterationChainsModel a common base type without members.
 */
namespace Server.Models.Data;

public abstract class KVObject;
