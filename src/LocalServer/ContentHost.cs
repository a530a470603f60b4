using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.StaticFiles;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.FileProviders;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;
using Server.Models.Response;

namespace Fablet.LocalServer;

/// <summary>Serves the content builder's tree to games on this machine, whole files and ranges of bytes.</summary>
public sealed class ContentHost : IAsyncDisposable
{
    private readonly WebApplication app;

    private ContentHost(WebApplication app) => this.app = app;

    /// <summary>Such as "http://127.0.0.1:5080".</summary>
    public string Address => app.Urls.First();

    /// <summary>The addresses that the game server hands to its players.</summary>
    public AssetUrlGroupInfoModel Urls => new()
    {
        Config = Address + "/channels/gp/config/release",
        Res = Address + "/channels/gp/res",
        Audio = Address + "/shared/audio",
    };

    /// <exception cref="IOException">The port is taken.</exception>
    /// <exception cref="DirectoryNotFoundException">There is no such folder.</exception>
    /// <param name="port">0: any free one.</param>
    public static async Task<ContentHost> Start(string folder, int port = 0)
    {
        var builder = WebApplication.CreateSlimBuilder(new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory });
        builder.Logging.ClearProviders();
        // The program around it hears the signals.
        builder.Services.AddSingleton<IHostLifetime, GuestLifetime>();
        builder.WebHost.ConfigureKestrel(kestrel => kestrel.Listen(IPAddress.Loopback, port));
        var app = builder.Build();
        // Bundles have no extension, and what they hold is nobody else's business.
        app.UseStaticFiles(new StaticFileOptions
        {
            FileProvider = new PhysicalFileProvider(Path.GetFullPath(folder)),
            ContentTypeProvider = new FileExtensionContentTypeProvider(new Dictionary<string, string> { [".json"] = "application/json" }),
            ServeUnknownFileTypes = true,
            DefaultContentType = "application/octet-stream",
        });
        await app.StartAsync().ConfigureAwait(false);
        return new ContentHost(app);
    }

    public ValueTask DisposeAsync() => app.DisposeAsync();

    private sealed class GuestLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
