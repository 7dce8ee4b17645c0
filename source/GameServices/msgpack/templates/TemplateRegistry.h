#pragma once

#include "GameServices/msgpack/templates/TemplateBuilders.h"

#include <typeindex>
#include <unordered_map>

namespace gs::msgpack {

// Finds the template of a type, and builds one if there is none yet. The templates live as long as the registry. It
// belongs to one thread at a time.
class TemplateRegistry {
public:
    // Creates a root registry, which has the built-in templates.
    TemplateRegistry();
    // Creates a registry that asks the parent for templates that it lacks. With a null parent it is a root.
    explicit TemplateRegistry(std::shared_ptr<TemplateRegistry> parent);

    // Throws a MessagePackException if the type has no template, and gets none from a builder, a base or an interface.
    const Template<> &lookup(const DataType &type);
    // Looks only in this registry, not in the parent, and builds nothing.
    const Template<> *cacheGet(const DataType &type) const;

    // Throws a DuplicateKeyError if the type already has a template.
    void registerTemplate(const DataType &type, std::shared_ptr<const Template<>> tmpl);
    // Builds the type's template now. Does nothing for a type that no builder accepts.
    void registerType(const DataType &type) { buildAndRegister(nullptr, type, false, nullptr); }
    void registerType(const DataType &type, const MemberList &flist) { buildAndRegister(nullptr, type, false, &flist); }
    // Without a builder, uses the first that accepts the type, and returns null if none does. A build that fails
    // changes nothing.
    const Template<> *buildAndRegister(const TemplateBuilder *builder, const DataType &type, bool requireAttribute,
                                       const MemberList *flist);

    // Removes only templates of this registry, not those of its parent.
    bool unregister(const DataType &type) { return cache.erase(type.Info()) > 0; }
    void unregister() { cache.clear(); }

private:
    void registerTemplatesWhichRefersRegistry();
    const Template<> *lookupCache(const DataType &type) const;
    const Template<> *lookupInherited(const Type &type) const;
    const Template<> &keep(const DataType &type, std::shared_ptr<const Template<>> tmpl);

    const std::shared_ptr<TemplateRegistry> parent;
    const TemplateBuilderChain chain{*this};
    std::unordered_map<std::type_index, const Template<> *> cache;
    // All templates, also those that have left the cache, since others may refer to them.
    std::vector<std::shared_ptr<const Template<>>> owned;
};

// Stands for the template of a type while that is being built, so that a class can contain itself.
class TemplateReference final : public Template<> {
public:
    TemplateReference(const TemplateRegistry &registry, DataType targetType)
        : registry(registry), targetType(targetType) {}

    const Template<> &validateActualTemplate() const;
    std::shared_ptr<void> makeValue(const DataType &type) const override {
        return validateActualTemplate().makeValue(type);
    }

private:
    bool takesHolder(const DataType &) const override { return true; }
    void writeSlot(Packer &packer, const Slot &value, bool required) const override;
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override;
    void convertSlot(const Value &source, const Slot &to, bool required) const override;

    const TemplateRegistry &registry;
    const DataType targetType;
    mutable std::atomic<const Template<> *> actualTemplate = nullptr;
};

// The template of a declared type such as an interface. It uses the template of each value's actual class, so it can
// only read into objects that exist already.
class AnyTemplate final : public Template<> {
public:
    explicit AnyTemplate(TemplateRegistry &registry) : registry(registry) {}

private:
    bool takesHolder(const DataType &) const override { return true; }
    void writeSlot(Packer &packer, const Slot &value, bool required) const override;
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override;
    void convertSlot(const Value &source, const Slot &to, bool required) const override;
    const Template<> &templateOf(const Slot &value) const;

    TemplateRegistry &registry;
};

}
