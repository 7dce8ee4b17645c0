/*
 * Turns a class description into a template that writes its objects as maps. The builder collects
 * members, either from the marks of the class's fields or from a MemberList, gives each a member
 * template around the template of its value, and hands the set to a class template. When data is
 * written or read, the class template walks the map and passes the whole object to the member
 * template, which finds the value inside it and lets the value's template do the work. These
 * templates hold references to types, members and value templates, which must outlive them.
 */
#include "GameServices/msgpack/templates/ReflectionTemplateBuilder.h"

#include "Foundation/Format.h"
#include "GameServices/msgpack/templates/JSONTemplates.h"
#include "GameServices/msgpack/templates/TemplateRegistry.h"

namespace gs::msgpack {

namespace {

using MemberTemplate = ReflectionTemplateBuilder::ReflectionMemberTemplate;
using ClassTemplate = ReflectionTemplateBuilder::ReflectionClassTemplate;

template <typename... Types>
bool IsAnyOf(const DataType &type) {
    return (type.Is<Types>() || ...);
}

bool IsPlain(const DataType &type) {
    return IsAnyOf<bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t, float, double,
                   char16_t>(type);
}

const Type &CheckClassValidation(const DataType &type) {
    const auto *list = type.As<Foundation::Detail::ListField>();
    const char *kind = type.Class().IsAbstract() ? "abstract class"
                       : list && list->IsArray() ? "array class"
                       : IsPlain(type)           ? "primitive type"
                                                 : nullptr;
    if (kind)
        throw TemplateBuildException(Format("Cannot build template for {0}: {1}", kind, type.Name()));
    return type.Class();
}

// The first rule that applies wins: the field's own mark, then the state flag, then the mark of
// the class, then the field's type. `type` is the class being built, not the declarer, so its mark
// also governs inherited fields. DEFAULT on the class falls through to the last rule, where an
// int32_t becomes NOTNULLABLE and a std::string OPTIONAL; DEFAULT on the field itself is returned
// as it is.
MemberOption OptionOf(const Field &field, const Type &type) {
    if (const auto *own = field.marks.Find<MessagePackAttribute>())
        return own->Option;
    if (field.isState)
        return MemberOption::IGNORE;
    const auto *ofClass = type.OwnMarks().Find<MessagePackAttribute>();
    if (ofClass && ofClass->Option != MemberOption::DEFAULT)
        return ofClass->Option;
    return IsPlain(*field.type) ? MemberOption::NOTNULLABLE : MemberOption::OPTIONAL;
}

std::unique_ptr<Member> MemberOf(const Field &field, MemberOption option) {
    // Without a written name, renaming the member would change its key, and lose stored data.
    if (field.isNamedByMember)
        throw TemplateBuildException(
            Format("The description of {0}.{1} must write out its name, since documents use it",
                   field.declarer->FullName(), field.name));
    auto member = std::make_unique<FieldMember>(field, option);
    if (const auto *name = field.marks.Find<MessagePackNameAttribute>())
        member->setOverrideName(name->Name);
    // A custom template takes precedence over the JSON mark if a field has both.
    if (const auto *custom = field.marks.Find<MessagePackTemplateAttribute>())
        member->setOverrideTemplate(custom->TemplateType->Create<Template<>>());
    else if (const auto *tree = field.marks.Find<MessagePackJSONAttribute>())
        member->setOverrideTemplate(std::make_shared<JSONValueTemplate>(tree->Raw));
    return member;
}

MemberSet DiscoverMembers(const Type &type) {
    MemberSet members;
    // Goes from the class up to its bases, so a key used by both a class and its base counts as a
    // duplicate.
    for (const Type *declarer = &type; declarer; declarer = declarer->BaseType()) {
        for (const Field &field : declarer->Fields()) {
            const MemberOption option = OptionOf(field, type);
            if (option == MemberOption::IGNORE)
                continue;
            std::unique_ptr<Member> member = MemberOf(field, option);
            // If the key is taken, `entry` is the member added earlier, so the message names the
            // class that declares that one, not the newcomer.
            const auto [entry, isNew] = members.try_emplace(member->getName(), std::move(member));
            if (!isNew)
                throw TemplateBuildException(Format("Duplicate member name in class: {0}.{1}",
                                                    entry->second->getDeclaringType().Name(), entry->first));
        }
    }
    return members;
}

// The listed name is both the lookup name and the key; marks on the fields are not consulted. A
// property is preferred to a field of the same name, and a name that matches neither is dropped
// silently.
MemberSet ListedMembers(const Type &type, const MemberList &flist) {
    MemberSet members;
    for (const auto &[name, option] : flist.getList()) {
        if (!name || option == MemberOption::IGNORE)
            continue;
        std::unique_ptr<Member> member;
        if (const Property *property = type.FindProperty(*name))
            member = std::make_unique<PropertyMember>(*property, option);
        else if (const Field *field = type.FindField(*name))
            member = std::make_unique<FieldMember>(*field, option);
        if (member && !members.try_emplace(*name, std::move(member)).second)
            throw DuplicateKeyError("Duplicate key: " + *name);
    }
    return members;
}

}

// Marks count only if they are on the class itself, not on a base. Abstract classes are accepted
// without the attribute, but buildTemplate then throws a TemplateBuildException that names the
// reason.
bool ReflectionTemplateBuilder::accepts(const DataType &type, bool requireAttribute) const {
    const Type &described = type.Class();
    if (requireAttribute)
        return described.OwnMarks().Find<MessagePackAttribute>() ||
               described.OwnMarks().Find<MessagePackTemplateAttribute>();
    return described.IsDescribed() || described.IsAbstract();
}

std::shared_ptr<const Template<>> ReflectionTemplateBuilder::buildTemplate(const DataType &type) const {
    return buildTemplate(type, DiscoverMembers(CheckClassValidation(type)));
}

std::shared_ptr<const Template<>> ReflectionTemplateBuilder::buildTemplate(const DataType &type,
                                                                           const MemberList &flist) const {
    return buildTemplate(type, ListedMembers(CheckClassValidation(type), flist));
}

std::shared_ptr<const Template<>> ReflectionTemplateBuilder::buildTemplate(const DataType &type,
                                                                           MemberSet members) const {
    // The member templates refer to the Member objects. These are on the heap, so the references
    // stay valid when the set is moved into the class template below.
    for (const auto &[key, member] : members) {
        const Template<> *own = member->getOverrideTemplate();
        member->setTemplate(
            std::make_shared<MemberTemplate>(*member, own ? *own : registry.lookup(member->getMemberType())));
    }
    return std::make_shared<ClassTemplate>(type.Class(), std::move(members));
}

// A missing value is written as nil, or refused for a NOTNULLABLE member. The value's own template
// is therefore not called for missing values.
void MemberTemplate::writeSlot(Packer &packer, const Slot &value, bool required) const {
    visit(value, false, [&](const Slot &slot) {
        if (!slot.IsMissing())
            valueTemplate.writeUntyped(packer, slot, required);
        else if (member.isNotNullable())
            throw MessagePackException(member.getName() + " cannot be null by [NotNullable]");
        else
            packer.writeNil();
    });
}

void MemberTemplate::readSlot(Unpacker &unpacker, const Slot &to, bool required) const {
    visit(to, true, [&](const Slot &slot) { valueTemplate.readUntyped(unpacker, slot, required); });
}

void MemberTemplate::convertSlot(const Value &source, const Slot &to, bool required) const {
    visit(to, true, [&](const Slot &slot) { valueTemplate.fromObjectUntyped(source, slot, required); });
}

// Calls the action with the member's value; for a property, which has no place in memory, with a copy.
void MemberTemplate::visit(const Slot &object, bool changes, const std::function<void(const Slot &)> &action) const {
    const Instance target(object.address, object.type.Class());
    // A field is worked on in place, so nothing needs to be stored back.
    if (const Place place = member.placeIn(target))
        return action(place);
    const std::shared_ptr<void> copy = valueTemplate.makeValue(member.getMemberType());
    if (!copy)
        throw MessagePackException(Format("Only a field can be of type {0}, not a property", member.getTypeName()));
    const Place place{copy.get(), &member.getMemberType()};
    // The copy starts with the current value, so whatever the action leaves alone survives. For
    // instance, keys missing from a nested map keep their old values.
    place.Set(member.get(target));
    action(place);
    // Not reached if the action throws, so a failed read does not call the property's setter.
    if (changes)
        member.set(target, place.Get());
}

void ClassTemplate::writeSlot(Packer &packer, const Slot &value, bool required) const {
    if (!value.address)
        return writeMissing(packer, required, "attempted to write null");
    const Slot object = objectIn(value);
    // The count is fixed before the entries, so every member must write exactly one value. That is
    // why a missing one becomes nil instead of being left out.
    packer.writeMapBegin(int32_t(members.size()));
    for (const auto &[key, member] : members)
        member->getTemplate()->writeUntyped(packer.write(key), object, true);
    packer.writeMapEnd();
}

void ClassTemplate::readSlot(Unpacker &unpacker, const Slot &to, bool required) const {
    if (!required && unpacker.trySkipNil())
        return;
    const Slot object = objectIn(to);
    for (int32_t count = unpacker.readMapBegin(); count > 0; --count) {
        // An unknown key's value must still be skipped, or it would be taken for the next key. Nil
        // for an optional member is consumed and leaves the member unchanged. For other members
        // trySkipNil is not called, so the nil is still there for the member's template.
        const Member *member = find(unpacker.readStringView());
        if (!member) {
            unpacker.skip();
        } else if (!member->isOptional() || !unpacker.trySkipNil()) {
            try {
                member->getTemplate()->readUntyped(unpacker, object, false);
            } catch (const MessagePackException &error) {
                failIn(*member, error);
            }
        }
    }
    unpacker.readMapEnd();
}

void ClassTemplate::convertSlot(const Value &source, const Slot &to, bool required) const {
    if (!required && source.IsNull())
        return;
    const Slot object = objectIn(to);
    for (const auto &[key, value] : dictionaryOf(source)) {
        const Member *member = find(key);
        // As in readSlot, null leaves an optional member unchanged, while other members pass it to
        // their template.
        if (!member || (member->isOptional() && value.IsNull()))
            continue;
        try {
            member->getTemplate()->fromObjectUntyped(value, object, false);
        } catch (const MessagePackException &error) {
            failIn(*member, error);
        }
    }
}

// Gives the address as targetClass, which the members' own casts start from. A null address means
// that there is no object to fill.
Slot ClassTemplate::objectIn(const Slot &slot) const {
    if (!slot.address)
        throw InvalidOperationError(targetClass.FullName() + " cannot be created");
    return {slot.Cast(targetClass), targetClass};
}

const Member *ClassTemplate::find(std::string_view key) const {
    const auto found = members.find(key);
    return found == members.end() ? nullptr : found->second.get();
}

// Each class level puts its name in front, so a failure in a nested object reads like "Outer.a:
// Inner.b: message". Only MessagePackExceptions get here; other errors pass through without the
// path.
void ClassTemplate::failIn(const Member &member, const MessagePackException &error) const {
    throw MessagePackException(Format("{0}.{1}: {2}", targetClass.Name(), member.getName(), error.Message()),
                               std::current_exception());
}

}
