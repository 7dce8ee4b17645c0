/*
 * Resolves a type to its template through a cache of plain pointers, backed by a list that owns
 * what the registry has made. A lookup tries the caches of this registry and its ancestors, then a
 * holder's content, IMessagePackable, the builders, and last the bases and interfaces. While a
 * type is being built, a TemplateReference holds its place in the cache and later forwards to the
 * finished template. AnyTemplate instead looks up a template for each value by its run-time type.
 */
#include "GameServices/msgpack/templates/TemplateRegistry.h"

#include "Foundation/Format.h"
#include "GameServices/msgpack/templates/CompositeTemplates.h"
#include "GameServices/msgpack/templates/JSONTemplates.h"
#include "GameServices/msgpack/templates/PrimitiveTemplate.h"

namespace gs::msgpack {

[[noreturn]] static void ThrowNoTemplate(const DataType &type) {
    throw MessagePackException(
        Format("Cannot find template for type: {0}. Try to add [MessagePack] attribute to the definition, call "
               "MessagePack.register(Type), or register a custom Template.",
               type.Class().FullName()));
}

TemplateRegistry::TemplateRegistry() {
    // These templates are shared and outlive the registry, so they go into the cache without being
    // added to owned.
    for (const auto &[type, shared] : PrimitiveTemplates())
        cache[type.Info()] = shared;
    registerTemplatesWhichRefersRegistry();
}

// A null parent is replaced by a new root registry, through which the primitive templates are
// found.
TemplateRegistry::TemplateRegistry(std::shared_ptr<TemplateRegistry> parent)
    : parent(parent ? std::move(parent) : std::make_shared<TemplateRegistry>()) {
    registerTemplatesWhichRefersRegistry();
}

void TemplateRegistry::registerTemplatesWhichRefersRegistry() {
    keep(DataType::Of<Dictionary>(), std::make_shared<JSONObjectTemplate>(JSONValueTemplate::instance()));
    keep(DataType::Of<List>(), std::make_shared<JSONArrayTemplate>(JSONValueTemplate::instance()));
}

const Template<> &TemplateRegistry::lookup(const DataType &type) {
    // The cache must be asked before holders are unwrapped: std::optional<std::string> has a
    // primitive template of its own, and unwrapping first would find the one for std::string.
    if (const Template<> *cached = lookupCache(type))
        return *cached;
    if (const std::optional<DataType> content = type.Content())
        return lookup(*content);
    if (type.Class().DerivesFrom(Type::Of<IMessagePackable>()))
        return keep(type, std::make_shared<IMessagePackableTemplate>(type.Class()));
    if (const TemplateBuilder *builder = chain.select(type, false))
        return *buildAndRegister(builder, type, false, nullptr);
    // The inherited template is also cached under the derived type, so the next lookup ends at the
    // cache. It keeps its present owner.
    if (const Template<> *inherited = lookupInherited(type.Class()))
        return *(cache[type.Info()] = inherited);
    ThrowNoTemplate(type);
}

const Template<> *TemplateRegistry::cacheGet(const DataType &type) const {
    const auto found = cache.find(type.Info());
    return found == cache.end() ? nullptr : found->second;
}

void TemplateRegistry::registerTemplate(const DataType &type, std::shared_ptr<const Template<>> tmpl) {
    if (!tmpl)
        throw ArgumentError("Template object is null");
    // Checks this registry alone, so a child may register its own template for a type that its
    // parent already covers.
    if (cacheGet(type))
        throw DuplicateKeyError("There is a template for " + type.Name() + " already");
    keep(type, std::move(tmpl));
}

const Template<> *TemplateRegistry::buildAndRegister(const TemplateBuilder *builder, const DataType &type,
                                                     bool requireAttribute, const MemberList *flist) {
    builder = builder ? builder : chain.select(type, requireAttribute);
    if (!builder)
        return nullptr;
    // Building may also cache templates of member or element types, and these can refer to the
    // unfinished one. Restoring the whole copy on failure removes them together and brings back
    // any template the type had before.
    auto before = cache;
    try {
        // Has to be cached before the build starts. If a class Node has a list of Node, looking up
        // the element finds this reference instead of building Node again without end.
        keep(type, std::make_shared<TemplateReference>(*this, type));
        return &keep(type, flist ? builder->buildTemplate(type, *flist) : builder->buildTemplate(type));
    } catch (...) {
        cache = std::move(before);
        throw;
    }
}

const Template<> *TemplateRegistry::lookupCache(const DataType &type) const {
    const Template<> *own = cacheGet(type);
    return own || !parent ? own : parent->lookupCache(type);
}

const Template<> *TemplateRegistry::lookupInherited(const Type &type) const {
    // Nearer bases win over farther ones, and all bases over interfaces. Only caches are searched,
    // so no template is built for a base here.
    for (const Type *base = type.BaseType(); base; base = base->BaseType())
        if (const Template<> *found = lookupCache(*base))
            return found;
    for (const Type *implemented : type.Interfaces())
        if (const Template<> *found = lookupCache(*implemented))
            return found;
    return nullptr;
}

const Template<> &TemplateRegistry::keep(const DataType &type, std::shared_ptr<const Template<>> tmpl) {
    // A replaced template leaves the cache but stays in owned, since references and other
    // templates may still point to it.
    return *(cache[type.Info()] = owned.emplace_back(std::move(tmpl)).get());
}

const Template<> &TemplateReference::validateActualTemplate() const {
    if (!actualTemplate) {
        const Template<> *built = registry.cacheGet(targetType);
        // Finding itself means that the build hasn't finished, and forwarding would recurse for
        // ever. Once found, the actual template is remembered, so replacing it in the registry
        // later doesn't affect this reference.
        if (!built || built == this)
            throw MessagePackException("Actual template have not been created");
        actualTemplate = built;
    }
    return *actualTemplate;
}

void TemplateReference::writeSlot(Packer &packer, const Slot &value, bool required) const {
    validateActualTemplate().writeUntyped(packer, value, required);
}

void TemplateReference::readSlot(Unpacker &unpacker, const Slot &to, bool) const {
    // The caller's required flag is not passed on, so reading through a reference treats nil as a
    // missing value.
    validateActualTemplate().readUntyped(unpacker, to, false);
}

void TemplateReference::convertSlot(const Value &source, const Slot &to, bool) const {
    validateActualTemplate().fromObjectUntyped(source, to, false);
}

void AnyTemplate::writeSlot(Packer &packer, const Slot &value, bool required) const {
    if (value.IsMissing())
        return writeMissing(packer, required);
    templateOf(value).writeUntyped(packer, value, required);
}

void AnyTemplate::readSlot(Unpacker &unpacker, const Slot &to, bool required) const {
    // Comes before the check of the target, so that nil can be read even where no object exists.
    if (!required && unpacker.trySkipNil())
        return to.Clear();
    // The data doesn't name a class; the template is chosen by the object already in the slot.
    if (to.IsMissing())
        throw MessagePackException("convert into unknown type is invalid");
    if (unpacker.tryReadNil())
        throw MessagePackException("Unexpected nil value");
    // Nil has been ruled out by now, so the flag no longer matters for the value itself.
    templateOf(to).readUntyped(unpacker, to, false);
}

void AnyTemplate::convertSlot(const Value &, const Slot &, bool) const {
    throw MessagePackException("AnyTemplate.fromObject() not implemented yet");
}

const Template<> &AnyTemplate::templateOf(const Slot &value) const {
    const Template<> &found = registry.lookup(value.RunTimeType());
    // For a class without a template of its own, the registry returns this template, which would then call itself for
    // ever.
    if (&found == this)
        ThrowNoTemplate(value.RunTimeType());
    return found;
}

}
