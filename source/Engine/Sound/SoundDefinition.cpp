/*
 * Chooses which clip of a sound comes next. The choice is made in advance and kept in
 * sequenceIndex, so a caller can peek at the clip, to load it for example, and later pop that same
 * clip. Loading the definition makes the first choice, and each pop makes the following one.
 */
#include "Engine/Sound/SoundDefinition.h"

#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"

namespace Norvex {

// The index starts at -1, so a definition with clips must have gone through OnLoaded before this
// is called. Without clips, the result is an empty reference.
WeakReference SoundDefinition::PeekResource() const {
    return resources.empty() ? WeakReference() : resources[sequenceIndex];
}

void SoundDefinition::UpdateToNextSequenceIndex() {
    const auto count = static_cast<int32_t>(resources.size());
    if (count == 0)
        return;
    // With three clips, a sequence runs from -1 to 0, 1, 2 and back to 0. A random choice ignores
    // the previous index, so a clip may follow itself.
    if (type == SoundDefinitionType::Sequence)
        sequenceIndex = (sequenceIndex + 1) % count;
    else
        sequenceIndex = RandomizerRegistry::Get<SoundDefinition>(Randomizer::RandomSeed()).CreateInt(0, count);
}

WeakReference SoundDefinition::PopResource() {
    // Taken before the index moves on, so the caller gets the clip that PeekResource showed.
    WeakReference resource = PeekResource();
    UpdateToNextSequenceIndex();
    return resource;
}

void SoundCategory::Describe(TypeDescription<SoundCategory> type) { type.Base<DataAsset>(); }
void SoundDefinition::Describe(TypeDescription<SoundDefinition> type) {
    // The sequenceIndex is left out, as it is run-time state.
    type.Base<DataAsset>()
        .Fields<&SoundDefinition::type, &SoundDefinition::category, &SoundDefinition::repeatDelay,
                &SoundDefinition::maxSimultaneous, &SoundDefinition::loop, &SoundDefinition::musicVolume,
                &SoundDefinition::resources>();
}
void MusicDefinition::Describe(TypeDescription<MusicDefinition> type) {
    type.Base<DataAsset>().Fields<&MusicDefinition::type, &MusicDefinition::resources>();
}
DESCRIBED_TYPE(SoundCategory, "Norvex.SoundCategory")
DESCRIBED_TYPE(SoundDefinition, "Norvex.SoundDefinition")
DESCRIBED_TYPE(MusicDefinition, "Norvex.MusicDefinition")
DESCRIBED_ENUM(SoundDefinition::SoundDefinitionType, "Norvex.SoundDefinition.SoundDefinitionType",
               {"Random", SoundDefinition::SoundDefinitionType::Random},
               {"Sequence", SoundDefinition::SoundDefinitionType::Sequence})
DESCRIBED_ENUM(MusicDefinition::MusicDefinitionType, "Norvex.MusicDefinition.MusicDefinitionType",
               {"NonLooping", MusicDefinition::MusicDefinitionType::NonLooping},
               {"Looping", MusicDefinition::MusicDefinitionType::Looping},
               {"IntroThenLoop", MusicDefinition::MusicDefinitionType::IntroThenLoop})

}
