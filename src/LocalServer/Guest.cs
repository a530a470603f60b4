using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Fablet.LocalServer;

/// <summary>A web server inside another program.</summary>
internal static class Guest
{
    /// <param name="port">0: any free one.</param>
    /// <param name="address">One of this machine's, at which others reach it, too. Null: only this machine can.</param>
    public static WebApplication Build(int port, long maxRequestSize, IPAddress? address = null)
    {
        var builder = WebApplication.CreateSlimBuilder(new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory });
        builder.Logging.ClearProviders();
        // The program around it hears the signals.
        builder.Services.AddSingleton<IHostLifetime, Lifetime>();
        builder.WebHost.ConfigureKestrel(kestrel =>
        {
            foreach (var end in new[] { address ?? IPAddress.Loopback, IPAddress.Loopback }.Distinct())
                kestrel.Listen(end, port);
            kestrel.Limits.MaxRequestBodySize = maxRequestSize;
            // Of each caller who waits, this much is taken in already.
            kestrel.Limits.MaxRequestBufferSize = 64 << 10;
        });
        return builder.Build();
    }

    /// <summary>
    /// A page in a browser can reach this machine's ports. What the page sends has its origin with it, unless the page came under a name that
    /// leads here, and so seems to be ours. The game uses no such name.
    /// </summary>
    public static bool IsFromPage(HttpRequest request) =>
        request.Headers.ContainsKey("Origin") || (request.Host.Host != "localhost" && request.Host.Host != $"{request.HttpContext.Connection.LocalIpAddress}");

    private sealed class Lifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
