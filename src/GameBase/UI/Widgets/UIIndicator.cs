namespace Quorvel.UI
{
    /// <summary>Shows one of two objects.</summary>
    public sealed class UIIndicator : Component
    {
        [Field] private SceneObject? onObj;
        [Field] private SceneObject? offObj;
        [Field] private bool isOn;

        public bool IsOn
        {
            get => isOn;
            set => SetState(value);
        }

        public void TurnOn() => SetState(true);

        public void TurnOff() => SetState(false);

        public void Toggle() => SetState(!isOn);

        public void SetState(bool state)
        {
            isOn = state;
            onObj?.SetActive(isOn);
            offObj?.SetActive(!isOn);
        }

        protected override void OnCreate() => SetState(isOn);
    }
}

/// <summary>One dot of a carousel.</summary>
public sealed class UICarouselIndicator : Component
{
    [Field] private SceneObject? Background;
    [Field] private SceneObject? Check;

    public void SetCheck(bool isChecked)
    {
        Check?.SetActive(isChecked);
        Background?.SetActive(!isChecked);
    }
}

/// <summary>A row of dots, as many as the carousel has pages. The first one is the template of the others.</summary>
public sealed class UICarouselIndicatorGroup : Component
{
    [Field] private List<UICarouselIndicator> carouselIndicatorList = [];

    public void InitDots(int count, int index)
    {
        while (carouselIndicatorList.Count > 0 && carouselIndicatorList.Count < count)
            carouselIndicatorList.Add(carouselIndicatorList[0].Instantiate(carouselIndicatorList[0].Object.Parent));
        for (var i = 0; i < carouselIndicatorList.Count; i++)
            carouselIndicatorList[i].Object.SetActive(i < count);
        SetDotsIndex(index);
    }

    public void SetDotsIndex(int index)
    {
        for (var i = 0; i < carouselIndicatorList.Count; i++)
            carouselIndicatorList[i].SetCheck(i == index);
    }
}
