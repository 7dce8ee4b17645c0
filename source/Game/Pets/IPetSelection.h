#pragma once

#include "Foundation/Asset.h"

// How a pet comes along into a level.
namespace Tarrowby {

class IAvatarSelectionModule;
class ILevelDataPayload;

// For the asset of a pet, by whose name levels know it.
class IPetDefinition {
public:
    virtual ~IPetDefinition() = default;
    virtual int32_t UnlockLevel() const = 0;
    // Of the tutorial that introduces it; empty without one.
    virtual std::string TutorialId() const = 0;
};

class IPetLevelSuggestionModule {
public:
    virtual ~IPetLevelSuggestionModule() = default;
    // The best first. There may be other companions among them.
    virtual std::vector<Ref<DataAsset>> GetSuggested(const ILevelDataPayload &level, int32_t levelId,
                                                     bool onlyUnlocked) const = 0;
};

// A component of the player.
class IAvatarUnlockStorage {
public:
    virtual ~IAvatarUnlockStorage() = default;
    // 0 where none is stored.
    virtual int32_t GetAvatarUnlockLevel(const DataAsset &avatar) const = 0;
};

// The picker on the card before a level.
class IPetSelector {
public:
    virtual ~IPetSelector() = default;
    virtual void InitializePetSelector(IAvatarSelectionModule &module, const std::vector<Ref<DataAsset>> &suggestions,
                                       bool hasPetUnlocked) = 0;
    virtual void Reset() = 0;
};

// A component beside that card, which knows the pets that fit the level.
class IPetSuggester {
public:
    virtual ~IPetSuggester() = default;
    // Fills the picker, and answers whether the player is to choose. Otherwise the best pet has been selected, if any.
    virtual bool Suggest(IPetSelector *selector) const = 0;
};

}
