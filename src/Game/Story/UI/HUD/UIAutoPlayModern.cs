public sealed class UIAutoPlayModern : UIAutoPlay
{
    [Field] private Button PlayBtn = null!, PauseBtn = null!;

    public override void Init(LineGroupAutoPlay group)
    {
        ShowButtons(isPlaying: true);
        Open();
    }

    public override void Close()
    {
        base.Close();
        PostClose();
    }

    protected override void OnCreate()
    {
        PlayBtn.Clicked.AddListener(OnPlayBtn);
        PauseBtn.Clicked.AddListener(OnPauseBtn);
    }

    private void OnPlayBtn() => Switch(true);

    private void OnPauseBtn() => Switch(false);

    private void Switch(bool isPlaying)
    {
        StoryDirector.Instance.SetAutoPlaySwitch(isPlaying);
        ShowButtons(isPlaying);
    }

    private void ShowButtons(bool isPlaying)
    {
        PlayBtn.Object.SetActive(!isPlaying);
        PauseBtn.Object.SetActive(isPlaying);
    }
}
