/*
 * Checks how sources play clips and how the mixer combines them. The fixture writes a tone of one
 * second into the content folder, loads it and hands it to a source. The tests then drive the
 * sound by stepping frames, by pulling samples from the mixer directly, or through an open output
 * that needs no frames.
 */
#include "Hostside/ContentFixture.h"
#include "Hostside/Sound/AudioOutput.h"
#include "Hostside/Sound/AudioSource.h"
#include "Hostside/WaveFile.h"

#include <thread>

namespace {

using testing::Each;

class SoundTest : public ContentTest {
protected:
    // The samples of the two sides alternate, so one second takes 2 * audioRate of them.
    SoundTest() {
        // One second of samples with the value 1000.
        AudioSamples samples(2 * audioRate, 1000);
        WriteWave("tone", samples);
        tone = ContentLoader::Current().Load<AudioClip>("tone");
        source = SceneObject::New("Source")->AddComponent<AudioSource>();
        source->SetClip(tone.Get());
    }

    // Hides the free function of the same name, so calls to that one need the leading colons.
    void WriteWave(const std::string &name, const AudioSamples &samples) {
        ::WriteWave(ContentLoader::Current().Root() / (name + ".wav"), samples);
    }

    // The sound after the next frame, once volumes have settled.
    AudioSamples Listen() {
        // The first mix takes up a change of volume, and the second overwrites it with the settled
        // sound: a steady 1000 is heard as 1000, not as 2000.
        Step(1, TimeSpan());
        AudioSamples heard(200);
        AudioMixer::Current().Mix(heard);
        AudioMixer::Current().Mix(heard);
        return heard;
    }

    Ref<AudioClip> tone;
    AudioSource *source;
};

TEST_F(SoundTest, WithoutSpeakersItPlaysByTheTimeOfTheFrames) {
    EXPECT_EQ(tone->Length(), 1);
    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    FrameTime::SetScale(0);
    StepSeconds(0.25);
    EXPECT_FLOAT_EQ(source->Time(), 0.25f) << "whatever the speed of the game";
    source->Pause();
    StepSeconds(0.25);
    EXPECT_FALSE(source->IsPlaying());
    source->Resume();
    source->SetPitch(2);
    // This frame still counts at the old pitch and the next one at 2: 0.25 + 0.0625 + 0.25 * 2 =
    // 0.8125.
    StepSeconds(0.0625);
    StepSeconds(0.25);
    EXPECT_FLOAT_EQ(source->Time(), 0.8125f);
    // Would lead to 1.3125, beyond the end, so the source stops and its time stays at the length.
    StepSeconds(0.25);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(source->Time(), tone->Length());

    source->SetPitch(1);
    source->SetLoops(true);
    source->Play();
    source->SetTime(0.5f);
    // 0.5 + 0.75 = 1.25, which is 0.25 in the second round.
    StepSeconds(0.75);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_FLOAT_EQ(source->Time(), 0.25f);
    Stage::Current().SetPaused(true);
    StepSeconds(0.25);
    Stage::Current().SetPaused(false);
    EXPECT_FLOAT_EQ(source->Time(), 0.25f) << "in the background it waits";
    source->Host()->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, VolumesMultiplyAndSoundsAddUp) {
    auto *group = Load<AudioMixerGroup>("effects", R"({"type": "Hostside.AudioMixerGroup", "volume": -20})");
    source->SetLoops(true);
    source->Play();
    EXPECT_THAT(Listen(), Each(1000));
    source->SetVolume(0.5f);
    EXPECT_THAT(Listen(), Each(500));
    // The volume of the source scales one shots too: 1000 * 0.5 * 0.4 = 200, and 500 without a
    // volume of their own.
    source->PlayOneShot(tone.Get(), 0.4f);
    source->PlayOneShot(tone.Get());
    EXPECT_THAT(Listen(), Each(500 + 200 + 500));
    source->SetGroup(group);
    // -20 decibels are a factor of 0.1, so 1200 becomes 120.
    EXPECT_THAT(Listen(), Each(120));
    group->SetVolume(AudioMixerGroup::silence);
    EXPECT_THAT(Listen(), Each(0));
    group->SetVolume(0);
    source->SetMuted(true);
    EXPECT_THAT(Listen(), Each(0));
    source->SetMuted(false);
    StepSeconds(1.5);
    EXPECT_THAT(Listen(), Each(500)) << "one shots don't loop";

    // A hundred times 500 exceeds the range of a sample, which has to stay at its largest value
    // instead of wrapping round.
    for (int i = 0; i < 100; ++i)
        source->PlayOneShot(tone.Get());
    EXPECT_THAT(Listen(), Each(INT16_MAX));
    source->Stop();
    EXPECT_THAT(Listen(), Each(0));
}

TEST_F(SoundTest, PitchStretchesBetweenTheSamples) {
    AudioSamples steps;
    for (int16_t i = 0; i < 8; ++i)
        steps.insert(steps.end(), {int16_t(i * 100), int16_t(-i * 100)});
    WriteWave("steps", steps);
    source->SetClip(ContentLoader::Current().Load<AudioClip>("steps").Get());
    source->SetPitch(0.5f);
    source->Play();
    // Mixes without Listen(), which would already have moved the source on. At half the pitch,
    // every second value lies midway between two samples, such as 50 between 0 and 100.
    AudioSamples heard(8);
    AudioMixer::Current().Mix(heard);
    EXPECT_THAT(heard, testing::ElementsAre(0, 0, 50, -50, 100, -100, 150, -150));
}

TEST_F(SoundTest, OneSideIsHeardOnBothAndGoesRound) {
    ::WriteWave(ContentLoader::Current().Root() / "steps.wav", {0, 100, 200, 300}, 1);
    source->SetClip(ContentLoader::Current().Load<AudioClip>("steps").Get());
    source->SetPitch(0.5f);
    source->SetLoops(true);
    source->Play();
    AudioSamples heard(20);
    AudioMixer::Current().Mix(heard);
    // When the clip loops, its last sample blends into the first: halfway between 300 and 0 lies
    // 150.
    EXPECT_THAT(heard, testing::ElementsAre(0, 0, 50, 50, 100, 100, 150, 150, 200, 200, 250, 250, 300, 300, 150, 150, 0,
                                            0, 50, 50));
}

// Uses the speakers that the library has for tests, which nobody hears.
TEST_F(SoundTest, OpenSpeakersPlayWithoutFramesAndStayOpenOverAReset) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const AudioOutput output;
    unsetenv("SDL_AUDIODRIVER");
    source->Play();
    const auto waitForSound = [](const AudioSource &playing) {
        // No frame is stepped here, so only the output can move the time on. The loop gives up
        // after a minute or more.
        for (int i = 0; i < 60'000 && playing.Time() < 0.05f; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return playing.Time() >= 0.05f;
    };
    EXPECT_TRUE(waitForSound(*source));

    // Kept for after the reset, when the loader needs its folder again. Source and clip are made
    // anew as well, while the output stays as it is.
    const std::filesystem::path folder = ContentLoader::Current().Root();
    ResetProcessState();
    ContentLoader::SetFolder(folder);
    source = SceneObject::New("Source")->AddComponent<AudioSource>();
    source->SetClip(ContentLoader::Current().Load<AudioClip>("tone").Get());
    source->Play();
    EXPECT_TRUE(waitForSound(*source));
}

TEST_F(SoundTest, ABrokenFileIsReportedAndStaysSilent) {
    // The temporary stream closes the file at the end of the statement, so the loader finds its
    // whole content.
    std::ofstream(ContentLoader::Current().Root() / "broken.ogg") << "no sound";
    const Ref<AudioClip> broken = ContentLoader::Current().Load<AudioClip>("broken");
    source->SetClip(broken.Get());
    source->Play();
    source->PlayOneShot(broken.Get());
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(broken->Length(), 0);
    // One report has to do for loading and both attempts to play.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::StartsWith("broken.ogg: ")));
}

}
