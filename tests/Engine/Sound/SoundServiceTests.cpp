/*
 * Plays sounds and music through the real service against content written to a temporary folder,
 * and checks what is heard as simulated time moves on. The fixture writes wave files and JSON
 * definitions, binds the services the sound service needs and installs it. Sounds need a
 * SoundGroup in the scene and music a MusicGroup, so tests add these first or check what happens
 * without them. Results are read from the clip that a play request reports, from free channels,
 * and from the music's volume. Most waits are chosen around the clip lengths of half a second and
 * one second.
 */
#include "Engine/EngineFixture.h"

#include "Engine/Sound/SoundComponents.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/TestClient.h"
#include "Foundation/Format.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/WaveFile.h"

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// An app with a sound group for effects and one for music. Its clips are half a second ("a", "b", "c") or one second
// long ("intro", "loop").
class SoundServiceTest : public EngineTest {
protected:
    // The folder and its files come before the bindings, and the service is requested last, when
    // all that it may ask for is bound.
    SoundServiceTest() {
        std::filesystem::create_directories(root);
        ContentLoader::SetFolder(root);
        Folders::SetRoot(root.string() + "-data");
        // In a one-letter name the character at index 1 is the terminating zero, so those clips
        // get half as many samples as the longer names.
        for (const char *name : {"a", "b", "c", "intro", "loop"})
            WriteWave(root / (name + std::string(".wav")), AudioSamples(name[1] ? 2 * audioRate : audioRate, 1000));
        Write("Effects", R"({"type": "SoundCategory"})");
        services.BindInstance<gs::Client>(client);
        services.Bind<AssetService>();
        services.Bind<IStateHandlerFactory, StateHandlerFactory>();
        installer->InstallBindings();
        sounds.Get();
    }
    // The services go first, while the folder they load from still exists.
    ~SoundServiceTest() override {
        services.ResetServicesContainer();
        RemoveTestFolder(root);
    }

    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before Load reads it.
    void Write(const std::string &name, std::string_view text) { std::ofstream(root / (name + ".json")) << text; }
    template <typename T>
    T &Load(const std::string &name, std::string_view text) {
        Write(name, text);
        return *ContentLoader::Current().Load<T>(name);
    }
    // The fields are pasted into the JSON as they are. Passing some replaces the default, so they
    // have to include "resources" themselves.
    SoundDefinition &Sound(const std::string &name, const std::string &fields = R"("resources": ["a"])") {
        return Load<SoundDefinition>(name, R"({"class": "SoundDefinition", "category": "Effects", )" + fields + "}");
    }
    SoundGroup &AddEffects(int channels) {
        const auto &made = Load<Template>("Group", R"({"type": "Template", "object": {"components": {"SoundGroup":
            {"soundCategory": "Effects", "maxChannels": )" +
                                                       ToText(channels) + "}}}}");
        SceneObject &group = *Instantiate(made.Root());
        Step(2);
        return *group.GetComponent<SoundGroup>();
    }
    // Loads the sound's clips, then plays it. Returns the name of the clip, "none" if it doesn't play, or "nothing" if
    // the service hasn't told yet.
    std::string Play(SoundDefinition &definition) {
        std::string clip = "nothing";
        const auto listen = [&](const SoundService::SoundController &controller) {
            clip = controller ? controller->Clip()->Name() : "none";
        };
        sounds->PreloadSound(definition);
        // Steps without letting time pass, so loading can finish while clips and repeat delays
        // stand still. Several calls in a row thus start at the same moment.
        Step(2, TimeSpan());
        sounds->PlaySound(&definition, 0.5f, listen);
        return clip;
    }

    // The order of these members matters: the device needs the folder, the store the device, the
    // persistence the store and the client the persistence.
    const std::filesystem::path root = TestFolder();
    TestDevice device{root};
    FileStoreV3 store{device, device, nullptr, device};
    StorePersistenceV3 persistence{store};
    std::shared_ptr<TestClient> client = std::make_shared<TestClient>(persistence);
    const Owned<SoundServiceInstaller> installer = CreateAsset<SoundServiceInstaller>();
    // Made before the constructor's body has bound anything. It finds the service when Get is
    // called there.
    const ServiceRef<SoundService> sounds = Services::Sound();
};

}

TEST_F(SoundServiceTest, AGroupPlaysOnlySoManySoundsAtOnce) {
    SoundDefinition &few = Sound("Few", R"("resources": ["a"], "maxSimultaneous": 2)");
    SoundDefinition &other = Sound("Other", R"("resources": ["b"])");
    EXPECT_EQ(Play(few), "nothing") << "its group is not there yet";
    const SoundGroup &group = AddEffects(3);
    // Three channels in all. The third "Few" is refused by its own limit of two though a channel
    // is free, the first "Other" takes that channel, and the second finds none left.
    const std::pair<SoundDefinition *, std::string> plays[] = {
        {&few, "a"}, {&few, "a"}, {&few, "none"}, {&other, "b"}, {&other, "none"}};
    for (const auto &[definition, clip] : plays)
        EXPECT_EQ(Play(*definition), clip);
    EXPECT_EQ(sounds->SoundsPlaying(), 3);
    // Longer than the half second of a clip, so all three have ended by themselves.
    StepSeconds(0.6);
    Step();
    EXPECT_TRUE(group.AllChannelsFree());
    EXPECT_EQ(Play(few), "a");
    // Stopping a category frees the channel at once, without waiting for the clip just started to
    // end.
    sounds->StopSounds(*ContentLoader::Current().Load<SoundCategory>("Effects"));
    Step();
    EXPECT_TRUE(group.AllChannelsFree());
}

TEST_F(SoundServiceTest, ASoundIsNotRepeatedTooSoon) {
    SoundDefinition &slow = Sound("Slow", R"("resources": ["a"], "repeatDelay": 0.2)");
    AddEffects(1);
    EXPECT_EQ(Play(slow), "a");
    EXPECT_EQ(Play(slow), "none");
    // The delay of 0.2 is over, but the clip of 0.5 still holds the one channel. This refused
    // attempt starts the delay anew.
    StepSeconds(0.25);
    Step();
    EXPECT_EQ(Play(slow), "none") << "no channel is free";
    StepSeconds(0.1);
    // Frees the channel, so that the delay alone can be the reason for the next refusal: 0.1 of
    // 0.2 seconds have passed since the last attempt.
    sounds->StopSounds();
    Step();
    EXPECT_EQ(Play(slow), "none") << "that has begun the delay too";
    StepSeconds(0.2);
    EXPECT_EQ(Play(slow), "a");
}

TEST_F(SoundServiceTest, ASequenceTakesItsClipsInTurn) {
    SoundDefinition &scale = Sound("Scale", R"("type": "Sequence", "resources": ["a", "b", "c"])");
    // Enough channels for four sounds at the same moment, so that none is refused and the fourth
    // shows the sequence starting over at "a".
    AddEffects(5);
    std::string clips;
    for (int i = 0; i < 4; ++i)
        clips += Play(scale);
    EXPECT_EQ(clips, "abca");
}

TEST_F(SoundServiceTest, ASoundInTheForegroundLowersTheMusic) {
    // Loops, so it keeps sounding until the test ends it.
    SoundDefinition &jingle = Sound("Jingle", R"("resources": ["a"], "loop": true)");
    const SoundGroup &effects = AddEffects(2);
    auto &music = *SceneObject::New("Music")->AddComponent<MusicGroup>();
    sounds->PlayMusic(&Load<MusicDefinition>("Song", R"({"class": "MusicDefinition", "resources": ["loop"]})"));
    sounds->PreloadSound(jingle);
    Step(2);
    EXPECT_TRUE(music.IsPlaying());

    // The sound plays at 0.8 while the music falls to 0.2 within one second.
    const SoundService::Wrapper sound = sounds->PlaySoundAndTemporarilyFadeMusic(&jingle, 0.8f, 0.2f, 1);
    // Kept on its own because it is used again after the sound has been ended.
    const SoundService::SoundController controller = sound->Controller();
    // A second fade on top of the first. The music may come back when both have ended.
    sounds->FadeMusicTemporary(0.2f, 1);
    StepSeconds(0.5);
    // Halfway from 1 down to 0.2.
    EXPECT_NEAR(music.Volume(), 0.6f, 0.02f);
    StepSeconds(0.6);
    Step();
    EXPECT_FLOAT_EQ(music.Volume(), 0.2f);
    EXPECT_FLOAT_EQ(controller->Volume(), 0.8f);

    sounds->EndSoundAndTemporaryMusicFade(sound, 0.5f);
    sounds->EndTemporaryMusicFade(0);
    StepSeconds(0.6);
    Step(2);
    // The volume to return to is the one from before the first fade, not one met on the way down.
    EXPECT_EQ(music.Volume(), 1) << "as before the first of both";
    EXPECT_TRUE(effects.AllChannelsFree());

    controller->Play(0.3f);
    EXPECT_EQ(effects.SoundsPlaying(), 1) << "on a channel of its own";
    controller->Stop();
    Step();
    EXPECT_TRUE(effects.AllChannelsFree());

    // Here the definition itself lowers the music to 0.3 for as long as the sound lasts.
    SoundDefinition &fanfare = Sound("Fanfare", R"("resources": ["a"], "musicVolume": 0.3)");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Play(fanfare), "a");
        // At 0.4 seconds the clip still sounds. At 0.6 it has ended and the music is on its way
        // up, which is when the next round begins.
        StepSeconds(0.4);
        EXPECT_FLOAT_EQ(music.Volume(), 0.3f);
        StepSeconds(0.2);
        Step(6);
        EXPECT_GT(music.Volume(), 0.3f);
        EXPECT_LT(music.Volume(), 1) << "the next one comes while it is still returning";
    }
    // Although the second round began with the music partly lowered, it must return to the full 1.
    StepSeconds(1);
    Step();
    EXPECT_EQ(music.Volume(), 1);

    // The first ends at 0.5 seconds and the second, begun at 0.3, at 0.8. The check at 0.7 falls
    // between the two, when the end of the first must not raise the music yet.
    Play(fanfare);
    StepSeconds(0.3);
    Play(fanfare);
    StepSeconds(0.4);
    EXPECT_FLOAT_EQ(music.Volume(), 0.3f) << "the second one still sounds";
    StepSeconds(1);
    Step();
    EXPECT_EQ(music.Volume(), 1);
}

TEST_F(SoundServiceTest, AnIntroLeadsIntoTheLoop) {
    PlayMusicEvent event;
    event.Definition = &Load<MusicDefinition>(
        "Song", R"({"class": "MusicDefinition", "type": "IntroThenLoop", "resources": ["intro", "loop"]})");
    // With no music group in the scene the request ends in an error message, and the same event is
    // sent again once there is one.
    Services::Event()->Dispatch(event);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no music group has been set!")));

    auto &music = *SceneObject::New("Music")->AddComponent<MusicGroup>();
    const auto &source = *music.GetComponent<AudioSource>();
    Services::Event()->Dispatch(event);
    Step(2);
    EXPECT_EQ(source.Clip()->Name(), "intro");
    StepSeconds(0.5);
    // The intro lasts one second. Without the restart it would be over after 0.5 and 0.6 seconds;
    // with it, it runs out during the next half second.
    sounds->RestartMusic();
    StepSeconds(0.6);
    EXPECT_EQ(source.Clip()->Name(), "intro") << "from its start";
    StepSeconds(0.5);
    Step(2);
    EXPECT_EQ(source.Clip()->Name(), "loop");
    // More than twice the length of the loop's clip, so music that still plays must have repeated.
    StepSeconds(2.5);
    EXPECT_TRUE(sounds->MusicPlaying());
    // Asking for the music that is already on must not take it back to the intro.
    Services::Event()->Dispatch(event);
    Step(2);
    EXPECT_EQ(source.Clip()->Name(), "loop") << "What is playing already goes on";

    // A missing intro is reported by name, but the loop is played all the same.
    sounds->PlayMusic(&Load<MusicDefinition>(
        "Lost intro", R"({"class": "MusicDefinition", "type": "IntroThenLoop", "resources": ["nowhere", "loop"]})"));
    Step(2);
    EXPECT_TRUE(sounds->MusicPlaying());
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("nowhere")));

    for (const char *resources : {"[]", R"([""])"}) {
        // The length of the text, 2 or 4, gives each case an asset name of its own, which the
        // error has to mention.
        const std::string name = "Broken " + ToText(std::strlen(resources));
        sounds->PlayMusic(&Load<MusicDefinition>(name, R"({"class": "MusicDefinition", "resources": )" +
                                                           std::string(resources) + "}"));
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(name)));
    }
}

TEST_F(SoundServiceTest, ThePlayerDecidesWhatIsHeard) {
    SoundDefinition &click = Sound("Click");
    const SoundGroup &effects = AddEffects(2);
    auto &music = *SceneObject::New("Music")->AddComponent<MusicGroup>();
    // The effects group is already there, so the clip that the menu plays on awake finds a
    // channel. That click is the one sound counted below.
    SceneObject &menu = *Instantiate(Load<Template>("Menu", R"({"type": "Template", "object": {
        "components": {"SoundSettingsWidget": {"sfxToggle": "Sounds", "musicToggle": "Music"},
            "PlaySoundClip": {"definition": "Click", "playOnAwake": true}},
        "children": [{"name": "Sounds", "components": {"Toggle": {}}}, {"name": "Music", "components": {"Toggle": {}}}]
        }})")
                                         .Root());
    sounds->PlayMusic(&Load<MusicDefinition>("Song", R"({"class": "MusicDefinition", "resources": ["loop"]})"));
    Step(6);
    EXPECT_EQ(effects.SoundsPlaying(), 1);
    Toggle &soundSwitch = *menu.GetTransform()->Find("Sounds")->GetComponent<Toggle>();
    Toggle &musicSwitch = *menu.GetTransform()->Find("Music")->GetComponent<Toggle>();
    EXPECT_TRUE(soundSwitch.IsOn() && musicSwitch.IsOn());

    std::vector<std::string> changes;
    // Added after the menu has settled, so it records what the switches do from here on.
    Services::Event()->AddEventHandler<AppConfigEvent>(
        [&](const AppConfigEvent &event) { changes.push_back(Format("{0} {1}", event.configID, event.configValue)); });
    soundSwitch.SetOn(false);
    musicSwitch.SetOn(false);
    EXPECT_THAT(changes, ElementsAre("sfx 0", "music 0"));
    EXPECT_EQ(Play(click), "none");
    // Turning sounds off refuses new ones and also mutes the group's source.
    EXPECT_TRUE(effects.GetComponent<AudioSource>()->IsMuted());
    EXPECT_FALSE(sounds->MusicPlaying());

    // Now the other way round: the change is made in the settings, and both the switch and the
    // music follow without another request to play.
    sounds->Settings().SetMusicOn(true);
    EXPECT_TRUE(musicSwitch.IsOn()) << "it follows the settings";
    EXPECT_TRUE(sounds->MusicPlaying());
    EXPECT_EQ(music.Volume(), 1);
    Step();
    // After a step the settings are in the store, with the sounds still off although the music was
    // turned on again.
    EXPECT_THAT(Json::Stringify(store.GetValue("Norvex.SoundSettings")), HasSubstr(R"("sfxOn":false)"));
}
