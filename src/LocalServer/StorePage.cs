using System.Net;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;

namespace Fablet.LocalServer;

/// <summary>The game's page in the store of this machine, where players say what they think of it.</summary>
/// <param name="file">Takes what they say, a line of JSON each.</param>
internal sealed class StorePage(string file)
{
    public const string Path = "/store/apps/details";

    private const int LongestReview = 2000, LongestForm = 64 << 10;

    private readonly Lock writing = new();

    public async Task Answer(HttpContext http)
    {
        var isFrench = WebPage.IsForFrench(http);
        if (!HttpMethods.IsPost(http.Request.Method))
        {
            await WebPage.Write(http, isFrench, Form(isFrench));
            return;
        }
        // Only from this page itself: any page in a browser can reach this port, also by a name that it has made up.
        if (http.Request.Headers.Origin != $"http://{http.Request.Host}" || !IPAddress.TryParse(http.Request.Host.Host, out _) || !http.Request.HasFormContentType)
        {
            http.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        http.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>().MaxRequestBodySize = LongestForm;
        IFormCollection form;
        try
        {
            form = await http.Request.ReadFormAsync(http.RequestAborted);
        }
        catch (Exception fault) when (fault is InvalidDataException or (IOException and not BadHttpRequestException))
        {
            http.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }
        if (!int.TryParse(form["stars"], out var stars) || stars is < 1 or > 5)
        {
            await WebPage.Write(http, isFrench, Form(isFrench));
            return;
        }
        var words = form["words"].ToString().Trim();
        var review = JsonSerializer.Serialize(new Review(DateTime.UtcNow, stars, words[..Math.Min(words.Length, LongestReview)]), ServerJson.Default.Review);
        lock (writing)
            PrivateFile.Append(file, review + "\n");
        await WebPage.Write(http, isFrench, isFrench ? "<p>Merci ! Votre avis est bien arrivé.</p>" : "<p>Thank you! Your words have arrived.</p>");
    }

    private static string Form(bool isFrench) => $"""
        <form method="post">
          <fieldset><legend>{(isFrench ? "Vous aimez ?" : "Do you like it?")}</legend>
          {string.Concat(Enumerable.Range(1, 5).Select(Choice))}
          </fieldset>
          <textarea name="words" rows="4" maxlength="{LongestReview}" aria-label="{(isFrench ? "Votre avis" : "A few words")}"></textarea>
          <button>{(isFrench ? "Envoyer" : "Send")}</button>
        </form>
        """;

    private static string Choice(int stars) => $"<label><input type=\"radio\" name=\"stars\" value=\"{stars}\" required>{new string('★', stars)}</label>";
}

/// <param name="Stars">1…5.</param>
public sealed record Review(DateTime Time, int Stars, string Words);
