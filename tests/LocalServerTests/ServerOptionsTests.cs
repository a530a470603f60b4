namespace Fablet.LocalServer.Tests;

public sealed class ServerOptionsTests
{
    /// <param name="expected">Port, address and push port. Null: it says what is wrong.</param>
    [Theory]
    [InlineData("", "5080  5081")]
    [InlineData("players 5090 --push 5095", "5090  5095")]
    [InlineData("--address 10.0.0.7 players", "5080 10.0.0.7 5081")]
    [InlineData("players --push 0 --debug", "5080  ")]
    // Nobody outside by mistake, and never with tools that ask for no login.
    [InlineData("players --address 0.0.0.0", null)]
    [InlineData("players --address 10.0.0.7 --debug", null)]
    [InlineData("players 70000", null)]
    [InlineData("players --addres 10.0.0.7", null)]
    public void AnOperatorIsUnderstoodOrTold(string arguments, string? expected)
    {
        var content = Directory.CreateTempSubdirectory("fablet-options-");
        content.CreateSubdirectory("host");
        var options = ServerOptions.Parse([content.FullName, .. arguments.Split(' ', StringSplitOptions.RemoveEmptyEntries)], out var fault);
        content.Delete(recursive: true);
        Assert.Equal(expected, options is null ? null : $"{options.Port} {options.Address} {options.PushPort}");
        Assert.Equal(expected is null, fault.Length > 0);
    }
}
