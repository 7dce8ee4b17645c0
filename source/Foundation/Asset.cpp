/*
 * Copies assets, fills their fields from file content, and converts weak references to and from
 * values. Copying and reading both go through the described fields of the asset's actual class. A
 * reference may come from a dictionary or a text, but is written back as text.
 */
#include "Foundation/Asset.h"

#include "Foundation/Describe.h"

namespace Foundation {

Owned<DataAsset> CopyOf(const DataAsset &asset) {
    const Instance original = Instance::Of(const_cast<DataAsset &>(asset));
    Owned<DataAsset> copy(original.Class().New<DataAsset>());
    CopyContext context;
    // Registered before the fields are copied, so that a field referring to the asset itself can
    // lead to the copy.
    context.Add(asset, *copy);
    CopyFields(Instance::Of(*copy), original, context);
    copy->OnLoaded();
    copy->OnEnabled();
    return copy;
}

DataAsset::~DataAsset() = default;

void DataAsset::ReadFrom(const Dictionary &content, ReadContext &context) {
    ReadFields(Instance::Of(*this), content, context);
}

std::string WeakReference::Identifier() const { return subAssetName.empty() ? guid : guid + '#' + subAssetName; }

WeakReference WeakReference::FromValue(const Value &value) {
    if (value.IsNull())
        return {};
    if (value.IsDictionary()) {
        const Dictionary fields = value.AsDictionary();
        const auto text = [&](std::string_view key) {
            const Value *found = fields.Find(key);
            return found && !found->IsNull() ? std::string(found->AsText()) : std::string();
        };
        return WeakReference(text("guid"), text("subAssetName"));
    }
    const std::string_view identifier = value.AsText();
    const size_t mark = identifier.find('#');
    if (mark == std::string_view::npos)
        return WeakReference(std::string(identifier));
    // Only the first "#" splits: "a#b#c" gives "a" and "b#c".
    return WeakReference(std::string(identifier.substr(0, mark)), std::string(identifier.substr(mark + 1)));
}

// Only the guid decides this, so a subAssetName without one is dropped.
Value WeakReference::ToValue() const { return IsEmpty() ? Value() : Value(Identifier()); }

void DataAsset::Describe(TypeDescription<DataAsset> type) { type.Base<Object>().Abstract(); }
DESCRIBED_TYPE(DataAsset, "Foundation.DataAsset")

}
