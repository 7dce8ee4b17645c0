/*
 * Builds a board configuration from the base data alone and, if asked to, binds itself as the
 * current services for as long as it lives.
 */
#include "MatchGame/Levels/BaseBoardServices.h"

#include "MatchGame/Levels/LiveBoardServices.h"
#include "MatchGame/Simulator/MatchGameConfig.h"

#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Hostside/Scene/ContentLoader.h"

namespace MatchGame {

namespace {

// Casting pointers gives null for a handler of another root, where a cast of references would
// throw.
template <typename... Roots>
bool OffersAnyOf(const Norvex::ConfigRootHandlerBase &handler) {
    return (dynamic_cast<const Norvex::IConfigRootHandler<Roots> *>(&handler) || ...);
}

// Reads only the configuration roots that boards use. The other roots need the services of a running game.
std::shared_ptr<const BoardConfiguration> ReadFromBaseRoots() {
    using namespace Norvex;
    // Owns the handlers that are created, including those not chosen, until the function returns.
    // `handlers` only points to them.
    std::vector<Owned<ConfigRootHandlerBase>> owned;
    std::vector<Ref<ConfigRootHandlerBase>> handlers;
    for (const Type *type : Type::AllDerivedFrom(Type::Of<ConfigRootHandlerBase>())) {
        if (!type->CanCreate())
            continue;
        ConfigRootHandlerBase &handler = *owned.emplace_back(type->New<ConfigRootHandlerBase>());
        if (OffersAnyOf<IGameplayConfigProvider, IEffectConfigProvider, IBlockConfigProvider, IDooberConfigProvider,
                        MatchGameConfig, NewGameplayConfig>(handler))
            handlers.push_back(&handler);
    }
    const Dictionary base = ReadBaseConfiguration(ContentLoader::Current(), "roots");
    ConfigRootCache roots;
    roots.Initialize(base, handlers);
    for (const Ref<ConfigRootHandlerBase> &handler : handlers)
        handler->UpdateRoot(base);
    return ReadBoardConfiguration(roots);
}

}

// The configuration is read before Bind, so boards never meet services without one.
BaseBoardServices::BaseBoardServices(bool isForAll) : configuration(ReadFromBaseRoots()) {
    if (isForAll)
        Bind(this);
}

BaseBoardServices::~BaseBoardServices() {
    // Other services may have been bound since, or these never were. In both cases the binding is
    // left alone.
    if (&Current() == this)
        Bind(nullptr);
}

}
