using System.Net;
using Microsoft.AspNetCore.Http;
using Server.Models.Data;

namespace Fablet.LocalServer;

/// <summary>Where readers meet: on this machine a page that tells the codes of gifts for everybody.</summary>
/// <param name="settings">The file that the content builder makes for the game server.</param>
internal sealed class ReadersPage(string settings)
{
    public const string Path = "/readers";

    public Task Answer(HttpContext http)
    {
        var isFrench = WebPage.IsForFrench(http);
        var today = DateOnly.FromDateTime(DateTime.UtcNow);
        var codes = ServerSettings.Load(settings).Players.GiftCodes.FindAll(code => code.Sharing == ERedemptionCodeSharingMode.Shared && !(code.Until < today));
        return WebPage.Write(http, isFrench, $"""
            <h2>{(isFrench ? "Le cercle des lecteurs" : "The readers’ group")}</h2>
            <p>{(codes.Count == 0 ? (isFrench ? "Pas de code en ce moment. Revenez bientôt !" : "No code today. Come back soon!")
                : isFrench ? "Ces codes cadeaux sont pour tout le monde, une fois chacun :" : "These gift codes are for everybody, once each:")}</p>
            {string.Concat(codes.Select(static code => $"<p><code>{WebUtility.HtmlEncode(code.Code)}</code></p>"))}
            """);
    }
}
