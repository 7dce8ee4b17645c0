/*
 * Carries data between the registered sources and the dictionaries of requests and answers.
 * ProcessRequest gathers what the sources offer under OOB_KEY, and ProcessResponse hands each
 * source the part under its own key. Sources are called in the order of `sources`, and an error
 * from one is logged without keeping the others from their turn.
 */
#include "GameServices/oob/SimpleOOBManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"

namespace gs::oob {

// Keeps the source's address, not a copy, so a source should be unregistered before it is
// destroyed.
void SimpleOOBManager::Register(std::string_view key, OOBSource &source) {
    if (key.empty())
        throw APIError("null key");
    if (std::ranges::find(sources, key, &Entry::key) != sources.end())
        throw APIError("key {0} is already registered", key);
    sources.push_back({std::string(key), &source});
}

void SimpleOOBManager::Unregister(std::string_view key) {
    if (key.empty())
        throw APIError("null key");
    if (std::erase_if(sources, [&](const Entry &entry) { return entry.key == key; }) == 0)
        throw APIError("key {0} is not registered", key);
}

// Adds the data of the registered sources to the request. Loops by index, here and below, since calling a source may
// register another.
void SimpleOOBManager::ProcessRequest(const Dictionary &request) {
    if (!request)
        throw APIError("null request");
    // Because of this check, a dictionary that has been given data cannot be passed in a second
    // time.
    if (request.Has(OOB_KEY))
        throw APIError("request already contains OOB key: {0}", OOB_KEY);
    const Dictionary payloads;
    // The size is read again at each step, so a source that is registered during the loop still
    // gets its turn.
    for (size_t i = 0; i < sources.size() && IsAlive(); ++i) {
        // Copies the entry, because a source that registers another may make `sources` move its
        // entries.
        const auto [key, source] = sources[i];
        try {
            if (const Value payload = source->OobBuildRequest(); !payload.IsNull())
                payloads.Set(key, data::Data::Clone(payload));
        } catch (...) {
            logger.Error("processRequest(): k={0}", key, std::current_exception());
        }
    }
    // If no source has data, the request stays as it was, without an empty entry.
    if (!payloads.IsEmpty())
        request.Set(OOB_KEY, payloads);
}

void SimpleOOBManager::ProcessResponse(const Dictionary &response) {
    if (!response)
        throw APIError("null response");
    const Dictionary payloads = DictionaryAt(response, OOB_KEY);
    for (size_t i = 0; i < sources.size() && IsAlive(); ++i) {
        const auto [key, source] = sources[i];
        // Looked up outside the try block, so that the log message can show it.
        const Value payload = ValueAt(payloads, key);
        try {
            if (!payload.IsNull())
                source->OobProcessResponse(payload);
        } catch (...) {
            logger.Error("processResponse(): k={0} d={1}", key, payload, std::current_exception());
        }
    }
}

void SimpleOOBManager::Describe(TypeDescription<SimpleOOBManager>) {}
DESCRIBED_TYPE(SimpleOOBManager, "gs.oob.SimpleOOBManager")

void NullOOBManager::Describe(TypeDescription<NullOOBManager>) {}
DESCRIBED_TYPE(NullOOBManager, "gs.oob.NullOOBManager")

}
