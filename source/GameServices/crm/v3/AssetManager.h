#pragma once

namespace gs::crm::v3 {

// The assets that campaigns show.
class AssetManager {
public:
    virtual ~AssetManager() = default;
};

}
