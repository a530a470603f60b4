using Microsoft.AspNetCore.Http;

namespace Fablet.LocalServer;

/// <summary>What the pages of this machine have in common: the game's look, in the language of the browser.</summary>
internal static class WebPage
{
    public static bool IsForFrench(HttpContext http) => http.Request.Headers.AcceptLanguage.ToString().StartsWith("fr", StringComparison.OrdinalIgnoreCase);

    /// <param name="content">HTML.</param>
    public static Task Write(HttpContext http, bool isFrench, string content)
    {
        http.Response.ContentType = "text/html; charset=utf-8";
        return http.Response.WriteAsync($$"""
            <!doctype html>
            <html lang="{{(isFrench ? "fr" : "en")}}"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Fablet</title>
            <style>
              body { margin: 0; padding: 8vh 5vw; background: #1b1a33; color: #2a2438; font: 18px/1.5 "Noto Sans", sans-serif; }
              main { max-width: 30em; margin: auto; padding: 2em; background: #fffaf0; border-radius: 24px; }
              h1, h2 { margin: 0; font-family: "Noto Serif", serif; } h2 { margin-top: 1em; } code { padding: .2em .6em; border-radius: .5em; background: #f2e6cf; }
              fieldset { border: 0; padding: 0; } label { display: block; color: #a8660b; } textarea { width: 100%; box-sizing: border-box; font: inherit; }
              button { margin-top: 1em; padding: .6em 2em; border: 0; border-radius: 2em; background: #f4b740; color: #2a2438; font: inherit; font-weight: bold; }
            </style>
            <main><h1>Fablet</h1><p>{{(isFrench ? "Des histoires illustrées dont vous choisissez la suite." : "Illustrated stories that go the way you choose.")}}</p>
            {{content}}</main></html>
            """, http.RequestAborted);
    }
}
