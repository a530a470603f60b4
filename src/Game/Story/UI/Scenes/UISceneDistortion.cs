using System.Collections;

/// <summary>Freezes the screen and whirls it away from whatever stands behind it by then. Lasts until its alpha has played.</summary>
public sealed class UISceneDistortion : Component
{
    /// <summary>Seconds before the screen freezes.</summary>
    [Field] private float _DelayTime;

    [Field] private WhirledPicture _DisImage = null!;

    /// <summary>Darkens the picture.</summary>
    [Field] private Image _Mask = null!;

    [Field] private DistortionData _MaskAlpha = new(), _RotScale = new(), _Alpha = new(), _UVRate = new(), _MaxPoint = new(), _RaduisX = new(), _RaduisY = new();

    private Sequence? _Sequence;
    private Action? _endCallBack;

    /// <param name="halfCallBack">The screen is frozen: what lies below may change.</param>
    /// <param name="endCallBack">It has gone.</param>
    public void Init(Action halfCallBack, Action endCallBack)
    {
        _endCallBack = endCallBack;
        _DisImage.Object.SetActive(false);
        _Mask.Color = Color.Clear;
        StartRoutine(Steps());

        IEnumerator Steps()
        {
            yield return Wait.Seconds(_DelayTime);
            yield return Wait.EndOfFrame;
            _DisImage.Texture = Screen.Capture();
            _DisImage.Material = new Material();
            ReStart();
            halfCallBack();
        }
    }

    /// <summary>Whirls the frozen screen away from the beginning. Nothing happens before it is frozen.</summary>
    public void ReStart()
    {
        if (_DisImage.Material is not { } material)
            return;
        _Sequence?.Kill();
        _DisImage.Object.SetActive(true);
        StartDistortion(material);
    }

    private void StartDistortion(Material material)
    {
        var values = new[]
        {
            ("_RotScale", _RotScale), ("_Alpha", _Alpha), ("_UVRate", _UVRate),
            ("_MaxPoint", _MaxPoint), ("_RaduisX", _RaduisX), ("_RaduisY", _RaduisY),
        };
        var sequence = _Sequence = new Sequence().For(Object);
        foreach (var (name, data) in values)
        {
            material.SetFloat(name, data._startValue);
            sequence.Insert(data._startTime, material.FloatTo(name, data._endValue, data._duration));
        }
        _Mask.Color = Color.Black.WithAlpha(_MaskAlpha._startValue);
        sequence.Insert(_MaskAlpha._startTime, _Mask.ColorTo(Color.Black.WithAlpha(_MaskAlpha._endValue), _MaskAlpha._duration));
        // However long the other values play.
        sequence.InsertCallback(_Alpha._startTime + _Alpha._duration, () =>
        {
            sequence.Kill();
            Object.Destroy();
            _endCallBack?.Invoke();
        });
    }

    /// <summary>Times in seconds from the moment at which the screen freezes.</summary>
    public sealed class DistortionData
    {
        [Field] public float _startValue, _endValue, _startTime, _duration;
    }
}
