#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Tarrowby {

class IAvatarSelectionModule {
public:
    virtual ~IAvatarSelectionModule() = default;
    // The definitions of those that come along into a level.
    virtual std::vector<Ref<DataAsset>> Selected() const = 0;
    virtual void SelectAvatar(const Ref<DataAsset> &avatar) = 0;
};

// Keeps the companions of one kind.
class IAvatarManager {
public:
    virtual ~IAvatarManager() = default;
    // It may be none.
    virtual const IAvatarSelectionModule *SelectionModule() const = 0;
};

}
