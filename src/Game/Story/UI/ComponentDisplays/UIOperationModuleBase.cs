using Quorvel;
using Quorvel.UI;

/// <summary>What the reader can do with the picture of a panel: by itself only what its template binds.</summary>
public abstract class UIOperationModuleBase : UIDeviceView
{
    /// <summary>Keeps taps off the buttons for a while.</summary>
    [Field] private SceneObject? Mask;

    /// <summary>The step that ends the line.</summary>
    [Field] private int _endAnimIndex = 10;

    private int animIndex;

    public virtual void Init(LineComponentDisplaySetting setting)
    {
        animIndex = 0;
        Object.SetActive(false);
    }

    public override void Open() => Object.SetActive(true);

    /// <returns>False: this module can't ask anything.</returns>
    public virtual bool ShowChoice(LineGroupComponentChoice group) => false;

    // What templates bind.

    public void OnEndExecute()
    {
        WaitForTap(null);
        TamberEventManager.Raise(new ClickScreenEvent());
        Interpreter.EndExecute();
    }

    public void OnNextAnim(int step) => AnimTap(animIndex + step);

    public void OnPreAnim(int step) => AnimTap(animIndex - step);

    public void OnToIndexAnim(int index) => AnimTap(index);

    public void OnOpenObject(SceneObject target) => target.SetActive(true);

    public void OnCloseObject(SceneObject target) => target.SetActive(false);

    public void DelayEnableButton(float delay)
    {
        if (delay <= 0 || Mask is not { } mask)
            return;
        mask.SetActive(true);
        mask.SetAsLastSibling();
        DODelay(delay, mask.SetAsFirstSibling);
    }

    private void AnimTap(int index)
    {
        animIndex = index;
        if (index == _endAnimIndex)
            OnEndExecute();
        else
            TamberEventManager.Raise(new ComponentDisplayNextAnimEvent(index));
    }
}

/// <summary>Buttons of the template lead through the picture.</summary>
public sealed class UIMiddleTap : UIOperationModuleBase;

/// <summary>A tap anywhere goes on, once the picture has been seen. A text may stand with it.</summary>
public class UITapToContinue : UIOperationModuleBase
{
    [Field] private Button MaskBtn = null!;
    [Field] private UITextLocalization? ShowText;

    /// <summary>Seconds.</summary>
    [Field] private float InAnimDuration = 1;

    private bool isReady;

    public override void Init(LineComponentDisplaySetting setting)
    {
        base.Init(setting);
        ShowText?.ShowInBox(StoryUtility.TextOf(setting.TitleText));
        DODelay(InAnimDuration, () =>
        {
            isReady = true;
            WaitForTap(OnTap);
        });
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        MaskBtn.Clicked.AddListener(OnTap);
    }

    private void OnTap()
    {
        if (!isReady)
            return;
        isReady = false;
        OnEndExecute();
    }
}

public sealed class UIBottomBanner : UITapToContinue;

public sealed class UIBottomText : UITapToContinue;
