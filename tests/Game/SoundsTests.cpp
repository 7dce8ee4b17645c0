#include "Engine/Sound/SoundDefinition.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Sound/AudioClip.h"
#include "Hostside/StageFixture.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::SoundDefinition;

// As they are delivered: whoever adds one hears of a missing file, a forgotten category or a clip that clicks.
struct SoundsTest : StageTest {
    static void Check(SoundDefinition &sound) {
        SCOPED_TRACE(sound.Identifier());
        EXPECT_TRUE(sound.Category());
        const Ref<AudioClip> clip = ContentLoader::Current().Load<AudioClip>(sound.PopResource());
        ASSERT_TRUE(clip && clip->Samples());
        EXPECT_LE(clip->Length(), clip->Name() == "win" ? 2 : 1.2f);
        const auto [lowest, highest] = std::ranges::minmax(*clip->Samples());
        EXPECT_TRUE(lowest > -32700 && highest < 32700) << "it is clipped";
        EXPECT_LT(std::abs(clip->Samples()->front()) + std::abs(clip->Samples()->back()), 100) << "it clicks";
    }
};

TEST_F(SoundsTest, EveryOneCanBeHeard) {
    const auto sounds = ContentLoader::Current().LoadAll<SoundDefinition>("sounds");
    EXPECT_FALSE(sounds.empty());
    for (const Ref<SoundDefinition> &sound : sounds)
        Check(*sound);
}

TEST_F(SoundsTest, TheHeadOfMusicTellsHowLongItPlays) {
    for (const char *name : {"sounds/music", "sounds/map-music", "sounds/wind"}) {
        const Ref<AudioClip> music = ContentLoader::Current().Load<AudioClip>(name);
        const double countInHead = music->SampleCount();
        EXPECT_FALSE(music->IsAudioDataLoaded()) << "nobody listens";
        EXPECT_EQ(countInHead, double(music->Samples()->size() / 2)) << name;
    }
}

}
