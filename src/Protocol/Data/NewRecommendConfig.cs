/*
 * Adds no fields to ConfigBase; only the type sets it apart.
 */
namespace Server.Models;

[WireRecord]
public sealed class NewRecommendConfig : ConfigBase;
