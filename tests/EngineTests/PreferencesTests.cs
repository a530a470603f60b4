/*
 * Checks that preferences survive a locked file and an unsaved close. The constructor points
 * Storage.PersistentFolder at a fresh temporary folder before it creates the host, and Dispose
 * closes the host before it restores the path and deletes the folder. Restart replaces the host,
 * so later reads depend on what reached the disk.
 */
using Fablet.Engine;

namespace Fablet.EngineTests;

public sealed class PreferencesTests : IDisposable
{
    private readonly string usualFolder = Storage.PersistentFolder;
    private readonly string folder = Directory.CreateTempSubdirectory("fablet-preferences-").FullName;
    private HeadlessHost host;

    public PreferencesTests()
    {
        Storage.PersistentFolder = folder;
        host = new HeadlessHost();
    }

    public void Dispose()
    {
        host.Dispose();
        Storage.PersistentFolder = usualFolder;
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void AFileThatCannotBeOpenedForAMomentIsNotLost()
    {
        Preferences.SetText("language", "fr");
        Preferences.SetInt("volume", 3);
        Preferences.Save();

        Restart();
        // FileShare.None keeps the file locked during the first read, which therefore gives 0. The
        // later save must still keep "fr" beside the new volume.
        using (new FileStream(Path.Combine(folder, "preferences.json"), FileMode.Open, FileAccess.Read, FileShare.None))
            Assert.Equal(0, Preferences.GetInt("volume"));
        Preferences.SetInt("volume", 5);
        Preferences.Save();

        Restart();
        Assert.Equal(("fr", 5), (Preferences.GetText("language"), Preferences.GetInt("volume")));
    }

    [Fact]
    public void WhatNobodySavedIsKeptWhenTheProgramCloses()
    {
        Preferences.SetInt("volume", 3);
        host.Close();
        Restart();
        Assert.Equal(3, Preferences.GetInt("volume"));
    }

    private void Restart()
    {
        host.Dispose();
        host = new HeadlessHost();
    }
}
