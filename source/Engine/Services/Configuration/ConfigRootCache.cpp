/*
 * Registers each handler under its root's classes and interfaces, so that a lookup by either finds
 * the same object. Initialize fills the two lists and has the handlers create their roots; Update
 * then goes through the list of classes and lets the handlers concerned read their values.
 * Initialize has to come first, since the other methods see only what it has registered.
 */
#include "Engine/Services/Configuration/ConfigRootCache.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Configuration/SecretRootAttribute.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"

#include <algorithm>

namespace Norvex {

std::optional<std::string> AbstractConfigRoot::GetDefaultKey(const Type &type) {
    const auto *attribute = type.FindMark<ConfigRootAttribute>();
    return attribute ? std::optional(attribute->Key) : std::nullopt;
}

void ConfigRootHandlerBase::Describe(TypeDescription<ConfigRootHandlerBase> type) { type.Base<DataAsset>(); }

void ConfigRootCache::Initialize(const Dictionary &config, const std::vector<Ref<ConfigRootHandlerBase>> &roots) {
    for (const Ref<ConfigRootHandlerBase> &handler : roots) {
        try {
            AddAllTypes(handler->RootType(), *handler);
            handler->Initialize(config);
        } catch (...) {
            CaughtExceptionLogger::Error<ConfigRootCache>();
        }
    }
}

void ConfigRootCache::AddAllTypes(const Type &rootType, ConfigRootHandlerBase &handler) {
    const auto put = [&](std::vector<Entry> &entries, const Type &type) {
        // The old entry for this type goes first, so each type occurs once in its list and the
        // later handler wins.
        std::erase_if(entries, [&](const Entry &entry) { return entry.type == &type; });
        entries.push_back({&type, &handler});
    };
    // Climbs from the root's class to its bases: if a concrete B derives from a concrete A, the
    // handler is listed under both. Abstract classes are passed over.
    for (const Type *type = &rootType; type && type->DerivesFrom(Type::Of<AbstractConfigRoot>());
         type = type->BaseType()) {
        if (type->IsAbstract())
            continue;
        put(lookup, *type);
        for (const Type *implemented : type->Interfaces())
            put(interfaces, *implemented);
    }
}

const ConfigRootHandlerBase *ConfigRootCache::FindHandler(const Type &type) const {
    // Classes are searched before interfaces, and types are compared by address.
    for (const std::vector<Entry> *entries : {&lookup, &interfaces}) {
        const auto found = std::ranges::find(*entries, &type, &Entry::type);
        if (found != entries->end())
            return found->handler.Get();
    }
    return nullptr;
}

void ConfigRootCache::Update(const Dictionary &config, const std::vector<std::string> &keysModified) {
    for (const Entry &entry : lookup) {
        const std::string &rootKey = entry.handler->RootKey();
        // The root "game" is concerned by "game" as well as by a full key such as
        // "game.timeScale".
        const auto concernsRoot = [&](const std::string &key) { return key.starts_with(rootKey); };
        if (!keysModified.empty() && std::ranges::none_of(keysModified, concernsRoot))
            continue;
        try {
            entry.handler->UpdateRoot(config);
        } catch (...) {
            CaughtExceptionLogger::Error<ConfigRootCache>();
            // The value of a root marked with SecretRootAttribute stays out of the log; only its
            // key is written.
            const Value *value = entry.type->FindMark<SecretRootAttribute>() ? nullptr : config.Find(rootKey);
            Services::GetLogger<ConfigRootCache>().Error("Affected config key: {0}, value: {1}", rootKey,
                                                         value ? Kelvane::CommonSdk::JSON::Stringify(*value) : "");
        }
    }
}

void ConfigRootCache::Describe(TypeDescription<ConfigRootCache> type) {}
DESCRIBED_TYPE(ConfigRootCache, "Norvex.Service.ConfigRootCache")

}
