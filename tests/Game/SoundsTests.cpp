/*
 * Loads the game's sound definitions and its long recordings and checks the decoded samples
 * themselves. Check looks at one definition at a time, and its ASSERT leaves just that call, so
 * the loop goes on to the next sound.
 */
#include "Engine/Sound/SoundDefinition.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Sound/AudioClip.h"
#include "Hostside/StageFixture.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::SoundDefinition;

// Checks the game's own sounds, so that whoever adds one hears of a missing file, a forgotten category or a clip that
// clicks.
struct SoundsTest : StageTest {
    static void Check(SoundDefinition &sound) {
        SCOPED_TRACE(sound.Identifier());
        EXPECT_TRUE(sound.Category());
        const Ref<AudioClip> clip = ContentLoader::Current().Load<AudioClip>(sound.PopResource());
        ASSERT_TRUE(clip && clip->Recorded());
        EXPECT_LE(clip->Length(), clip->Name() == "win" ? 2 : 1.2f);
        const AudioSamples &samples = clip->Recorded()->Samples();
        const auto [lowest, highest] = std::ranges::minmax(samples);
        EXPECT_TRUE(lowest > -32700 && highest < 32700) << "it is clipped";
        // The clip has to begin and end near zero: ends of 60 and -50 add up to 110 and fail.
        EXPECT_LT(std::abs(samples.front()) + std::abs(samples.back()), 100) << "it clicks";
    }
};

TEST_F(SoundsTest, EveryOneCanBeHeard) {
    const auto sounds = ContentLoader::Current().LoadAll<SoundDefinition>("sounds");
    EXPECT_FALSE(sounds.empty());
    for (const Ref<SoundDefinition> &sound : sounds)
        Check(*sound);
}

TEST_F(SoundsTest, MusicIsDecodedWhileItPlaysAndItsHeadTellsHowLong) {
    for (const char *name : {"sounds/music", "sounds/map-music", "sounds/wind"}) {
        SCOPED_TRACE(name);
        Recording &music = *ContentLoader::Current().Load<AudioClip>(name)->Recorded();
        // Taken before the decoding below, so that the length comes from the head. It counts per
        // side, so a recording with two sides yields twice as many samples.
        const size_t lengthInHead = music.Length();
        EXPECT_LT(music.Samples(audioRate).size(), 3 * audioRate);
        EXPECT_EQ(music.Samples().size(), music.Sides() * lengthInHead);
    }
}

}
