#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Norvex {

// The base class of assets that each apply one kind of the server's commands to the game.
class AbstractGameCommandAdapter : public DataAsset {
public:
    static void Describe(TypeDescription<AbstractGameCommandAdapter> type);
};

class IGameCommandManager {
public:
    virtual ~IGameCommandManager() = default;

    // Returns the adapter that is registered under the class T, or else the first one of a subclass. Returns null if
    // there is neither.
    template <std::derived_from<AbstractGameCommandAdapter> T>
    T *GetAdapter() const {
        return dynamic_cast<T *>(GetAdapter(Type::Of<T>()));
    }
    virtual AbstractGameCommandAdapter *GetAdapter(const Type &type) const = 0;
};

class GameCommandManager final : public IGameCommandManager {
public:
    struct Config {
        std::vector<std::pair<const Type *, Ref<AbstractGameCommandAdapter>>> Adapters;
    };

    explicit GameCommandManager(const Config &config) : config(config) {}
    static void Describe(TypeDescription<GameCommandManager> type);

    using IGameCommandManager::GetAdapter;
    AbstractGameCommandAdapter *GetAdapter(const Type &type) const override;

private:
    const Config config;
};

}
