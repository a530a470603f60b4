namespace Server.Models.Request;

/// <summary>Where each kind of request is sent to, below the server's address.</summary>
public static class CallPaths
{
    /// <summary>Base information for a player who has logged in. The request is the same as before.</summary>
    public const string PlayerBaseInfo = "/ServerInfo/FetchPlayerBaseInfoV5";

    /// <summary>Feedback from the form.</summary>
    public const string FeedbackForm = "/Feedback/SendV2";

    /// <exception cref="ArgumentException">No call of the game sends this kind.</exception>
    public static string Of(RequestModelBase request) => request switch
    {
        RqServerBaseInfoModel => "/ServerInfo/FetchBaseInfoV5",
        RqLoginModel => "/Player/Login",
        RqLoginWithIDTokenModel => "/Player/LoginWithIDToken",
        RqBindAccountModel => "/Player/BindAccount",
        RqSyncPlayerModel => "/Player/Sync",
        RqUserStoryDetailsModel => "/Player/GetStories",
        RqUpdateTicketModel => "/Player/UpdateTicket",
        RqUpdateDiamondModel => "/Player/UpdateDiamond",
        RqUpdateCoinModel => "/Player/UpdateCoin",
        RqCoinExchangeModel => "/Player/ExchangeCoin",
        RqAddItemsModel => "/Player/AddItems",
        RqStoryDiamondCostModel => "/Player/StoryDiamondCostV2",
        RqPurchasePlayerImageComponents => "/Player/PurchasePlayerImageComponents",
        Rq1st7DaysRewardsModel => "/Player/Claim1st7DaysRewards",
        RqSpecial7DaysRewardsModel => "/Player/ClaimSpecial7DaysRewards",
        RqReturn7DaysRewardsModel => "/Player/ClaimReturn7DaysRewards",
        RqReadingLicenseUpgrade => "/Player/UpgradeReadingLicense",
        RqReadingLicenseReward => "/Player/ClaimReadingLicenseRewards",
        RqDeleteAccountModel => "/Player/Delete",
        RqCleanupAccountModel => "/Player/CleanupAccount",
        RqPurchaseVerifyModel => "/Purchase/Verify",
        RqPurchaseSubscriptionModel => "/Purchase/VerifySubscription",
        RqRedeemModel => "/RedemptionCode/Redeem",
        RqGetAllMailsModel => "/Mail/GetAllMails",
        RqReadMailsModel => "/Mail/ReadMails",
        RqDeleteMailsModel => "/Mail/DeleteMails",
        RqCollectMailRewardsModel => "/Mail/CollectMailRewards",
        RqInstructionModel => "/Instruction/Get",
        RqDeleteInstructionModel => "/Instruction/Delete",
        RqTopicCommentSummaryModel => "/Comment/GetTopicCommentSummary",
        RqTopicCommentSummariesModel => "/Comment/GetTopicCommentSummaries",
        RqTopicHotCommentsModel => "/Comment/GetTopicHotComments",
        RqTopicNewCommentsModel => "/Comment/GetTopicNewComments",
        RqCommentsModel => "/Comment/GetComments",
        RqMyCommentsModel => "/Comment/GetMyComments",
        RqTopicReactionModel => "/Comment/TopicReaction",
        RqCommentReactionModel => "/Comment/CommentReaction",
        RqCommentOnTopicModel => "/Comment/CommentOnTopic",
        RqCommentOnCommentModel => "/Comment/CommentOnComment",
        RqDeleteMyCommentModel => "/Comment/DeleteMyComment",
        RqTopicsWithReactionModel => "/Comment/GetTopicsWithReaction",
        RqInvitationDetailModel => "/Invitation/GetInvitationDetail",
        RqInviteeBonusModel => "/Invitation/ClaimInviteeBonus",
        RqInviteeAmountBonusModel => "/Invitation/ClaimInviteeAmountBonus",
        RqInviteeTaskBonusModel => "/Invitation/ClaimInviteeTaskBonus",
        RqPVAnalyticsUploadModel => "/PVAnalytics/UploadPVInfo",
        RqUserEmailSendCodeModel => "/UserEmail/SendCode",
        RqUserEmailBindModel => "/UserEmail/Bind",
        RqSendFeedbackModel => "/Feedback/Send",
        RqPrepareUploadModel => "/Feedback/PrepareUpload",
        RqUploadFeedbackImageModel => "/Feedback/UploadImage",
        _ => throw new ArgumentException($"{nameof(CallPaths)} has no path for {request.GetType().Name}."),
    };
}
