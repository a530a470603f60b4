namespace Quorvel.TaskSystem;

/// <summary>The tables of tasks.</summary>
public enum TaskForm
{
    Daily,
    Other,
    Weekly,
    Vip,
}

// The numbers stand in the tables.

public enum DailyTaskType
{
    Complete_Chapter = 1,
    Complete_Story,
    Choice_Free,
    Comment_Story,
    Complete_Community_Chapter,
    Complete_Community_Story,
    Comment_Community_Story,
    Share_Card_Collection,
    Share_Community_Story,
    Likes_User,
    Follow_User,
    Watch_Chapter_AD,
    Watch_Activity_AD,
    Login_Rewards,
    Choice_Consume,
    Purchase_Day_Pass,
    Publish_Community_Story,
    Publish_Community_Chapter,
    Purchase_Diamond_1,
    Purchase_Diamond_2,
    Purchase_Diamond_3,
    Purchase_Diamond_4,
    Purchase_Diamond_5,
    Purchase_Ticket_1,
    Purchase_Ticket_2,
    Purchase_Ticket_3,
    Purchase_Package_1,
    Purchase_Package_2,
    Purchase_Package_3,
    Purchase_AD_Free_Package,
    Purchase_Diamond_Card,
}

public enum WeeklyTaskType
{
    Login_Days = 1,
    Finish_Chapter_In_Different_Books,
}

/// <summary>None yet.</summary>
public enum OtherTaskType { }

public enum VipTaskType
{
    Login_Game = 1,
    Finish_Chapter,
    Purchase_Options,
}
