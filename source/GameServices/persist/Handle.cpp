#include "GameServices/persist/Handle.h"

#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/data/Data.h"
#include "GameServices/log/Logger.h"

namespace gs::persist {

using data::Data;

static const log::Logger &HandleLog() {
    static const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.persist.Handle");
    return logger;
}

void Handle::CheckValid(std::string_view operation) const {
    if (!isRegistered)
        throw APIError("{0}(): Called on invalid (already unregistered) persistence handle", operation);
}

void Handle::Persist(const Callback &callback) {
    CheckValid("flush");
    if (!persistence)
        return callback(false);
    try {
        SaveEntry(callback);
    } catch (...) {
        HandleLog().Error("saveEntry(): k={0}", key, std::current_exception());
        ok = false;
        callback(false);
    }
}

void Handle::SaveEntry(const Callback &callback) {
    const Dictionary entry{{"v", source.PersistableVersion()}, {"d", Data::Clone(source.Persist(key))}};
    persistence->Store(*this, entry, callback);
    HandleLog().Debug("saveEntry(): k={0} v={1}", key, entry);
}

void Handle::Recover(const Value &entry) {
    try {
        const bool isDamaged =
            !entry.IsDictionary() || !Data::Has<int64_t>(entry, "v") || !Data::Has<Dictionary>(entry, "d");
        const uint32_t version = isDamaged ? 0 : Data::Get<uint32_t>(entry, "v");
        if (!isDamaged)
            source.Recover(key, version, Data::Clone(Data::Get<Dictionary>(entry, "d")));
        HandleLog().Debug("recover(): k={0} v={1} damaged={2}", key, entry, isDamaged);
        if (isDamaged || version != source.PersistableVersion())
            SaveEntry({});
    } catch (...) {
        HandleLog().Error("recover(): k={0} v={1}", key, entry, std::current_exception());
        ok = false;
    }
}

void Handle::Unregister() {
    CheckValid("unregister");
    isRegistered = false;
    if (persistence)
        persistence->Unregister(*this);
}

std::string Handle::ToString(std::string_view format) const {
    const std::string normal = format.empty() ? "F" : ToUpper(Trim(format));
    if (normal == "K")
        return key;
    if (normal == "F")
        return Format("Handle[Key={0},Ok={1}]", key, ok);
    throw FormatError(Format("The '{0}' format string is not supported.", normal));
}

}
