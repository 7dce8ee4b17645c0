#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Asset.h"

#include <vector>

// Sounds and music as designers define them.
namespace Norvex {

// A group of sounds that share a limited number of channels, such as the sounds of the board. Compared by name.
class SoundCategory final : public DataAsset {
public:
    static void Describe(TypeDescription<SoundCategory> type);
};

// A sound of the game: the clips to choose from, and how often it may be played.
//
//     { "class": "SoundDefinition", "category": "sounds/categories/Interface", "resources": ["sounds/coin"] }
class SoundDefinition final : public DataAsset {
public:
    enum class SoundDefinitionType : int32_t { Random, Sequence };

    SoundCategory *Category() const { return category.Get(); }
    // The shortest time between two starts of this sound, in seconds.
    float RepeatDelay() const { return repeatDelay; }
    int32_t MaxSimultaneous() const { return maxSimultaneous; }
    bool Loop() const { return loop; }
    // The volume of the music while this sound is played, from 0 to 1.
    float MusicVolume() const { return musicVolume; }

    // The clip that will be played next.
    WeakReference PeekResource() const;
    void UpdateToNextSequenceIndex();
    WeakReference PopResource();

    static void Describe(TypeDescription<SoundDefinition> type);

protected:
    void OnLoaded() override { UpdateToNextSequenceIndex(); }

private:
    SoundDefinitionType type = SoundDefinitionType::Random;
    Ref<SoundCategory> category;
    float repeatDelay = 0;
    int32_t maxSimultaneous = 5;
    bool loop = false;
    float musicVolume = 1;
    std::vector<WeakReference> resources;
    int32_t sequenceIndex = -1;
};

// A piece of music: one clip, or an intro and the clip that is repeated after it.
class MusicDefinition final : public DataAsset {
public:
    enum class MusicDefinitionType : int32_t { NonLooping = 1, Looping, IntroThenLoop };

    const std::vector<WeakReference> &Resources() const { return resources; }
    bool ShouldLoop(size_t index) const {
        return type == MusicDefinitionType::Looping || (type == MusicDefinitionType::IntroThenLoop && index > 0);
    }
    bool HasNext(size_t index) const { return index == 0 && type == MusicDefinitionType::IntroThenLoop; }

    static void Describe(TypeDescription<MusicDefinition> type);

private:
    MusicDefinitionType type = MusicDefinitionType::Looping;
    std::vector<WeakReference> resources;
};

// Events that ask for a sound, or for other music, without knowing who plays it.
struct PlaySoundEvent : GameEvent<PlaySoundEvent> {
    Ref<SoundDefinition> Definition;
};
struct PlayMusicEvent : GameEvent<PlayMusicEvent> {
    Ref<MusicDefinition> Definition;
};

}
