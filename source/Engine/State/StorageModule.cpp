#include "Engine/State/StorageModule.h"

namespace Norvex {

namespace {

// Returns the dictionary that has, or will have, the last key of the path.
Dictionary FindValueInObj(Dictionary root, std::span<const std::string> path, bool create) {
    for (const std::string &key : path.first(path.size() - 1)) {
        const Value *next = root ? root.Find(key) : nullptr;
        // Returns null if another kind of value is in the way, since it must not be replaced by a dictionary.
        if (next && !next->IsNull() && !next->IsDictionary())
            return nullptr;
        root = UntypedDictionaryHelper::GetSubDictionary(root, key, create);
    }
    return root;
}

}

void StorageModule::Detach() {
    if (const auto keeper = dynamic_cast<IModuleRemover *>(owner))
        keeper->RemoveModule(Type::OfObject(*this));
    parent = nullptr;
}

Dictionary StorageModule::GetRoot() const {
    if (parent)
        return parent->GetValue();
    return owner ? owner->StateData() : nullptr;
}

Dictionary StorageModule::GetValue() const {
    const Dictionary root = GetRoot();
    return pathInParent ? UntypedDictionaryHelper::GetSubDictionary(root, *pathInParent, false) : root;
}

const Value *StorageModule::Find(Path valuePath) const {
    const Dictionary holder = FindValueInObj(GetValue(), valuePath, false);
    return holder ? holder.Find(valuePath.back()) : nullptr;
}

void StorageModule::Set(Path valuePath, Value value) {
    // Starts at the top of the tree, so that missing dictionaries of this module and its parents are created, too.
    std::vector<std::string> fullPath(valuePath.begin(), valuePath.end());
    const StorageModule *top = this;
    for (const StorageModule *module = this; module; module = module->parent) {
        if (module->pathInParent)
            fullPath.insert(fullPath.begin(), *module->pathInParent);
        top = module;
    }
    const Dictionary holder = FindValueInObj(top->GetRoot(), fullPath, true);
    if (!holder)
        return;
    holder.Set(fullPath.back(), std::move(value));
    ApplyChanges();
}

void StorageModule::ApplyChanges() {
    if (owner)
        owner->ApplyChanges();
}

void StorageModule::ResetStorage() {
    const Dictionary root = GetRoot();
    if (!pathInParent || !root)
        return;
    root.Remove(*pathInParent);
    ApplyChanges();
}

}
