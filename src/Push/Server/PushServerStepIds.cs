/*
 * Ties the text id under which a step is stored to the way its answer is to be read; three ids
 * share InstallationMutation, so an id can't be got back from its semantics.
 */
namespace Tamberly.Beaconry.ServerClient;

/// <summary>Stored with each step.</summary>
public static class PushServerStepIds
{
    /// <summary>
    /// A stored step is found again by this exact text, so a changed text would make
    /// TryGetSemantics answer false for steps stored earlier.
    /// </summary>
    public const string PatchInstallation = "patch-installation";
    public const string ReplaceTags = "replace-tags";
    public const string ReplaceSubscriptions = "replace-subscriptions";
    public const string UpsertEndpoint = "upsert-endpoint";
    public const string DeactivateEndpoint = "deactivate-endpoint";
    public const string DeleteInstallation = "delete-installation";
    public const string RecordEvent = "record-event";

    /// <summary>False: the id is none of these.</summary>
    internal static bool TryGetSemantics(string stepId, out PushServerStepSemantics semantics)
    {
        PushServerStepSemantics? known = stepId switch
        {
            PatchInstallation or ReplaceTags or ReplaceSubscriptions => PushServerStepSemantics.InstallationMutation,
            UpsertEndpoint => PushServerStepSemantics.EndpointUpsert,
            DeactivateEndpoint => PushServerStepSemantics.EndpointDeactivate,
            DeleteInstallation => PushServerStepSemantics.InstallationDelete,
            RecordEvent => PushServerStepSemantics.EventRecord,
            _ => null,
        };
        // An unknown id leaves InstallationMutation here, the member with value 0, so look at the
        // returned bool before using the semantics.
        semantics = known ?? default;
        return known is not null;
    }
}

/// <summary>How a step's answer is to be read.</summary>
public enum PushServerStepSemantics
{
    InstallationMutation = 0,
    EndpointUpsert = 1,
    EndpointDeactivate = 2,
    InstallationDelete = 3,
    EventRecord = 4,
}
