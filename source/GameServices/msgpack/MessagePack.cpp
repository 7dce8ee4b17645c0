/*
 * Forwards registration and lookup to the registry, and chooses the template for whole values.
 * Writing, reading and fromObject() all choose through templateFor(), so a given template takes
 * precedence everywhere. The template then does the actual work on the packer or unpacker.
 */
#include "GameServices/msgpack/MessagePack.h"

#include "Foundation/ProcessState.h"
#include "GameServices/msgpack/templates/TemplateRegistry.h"

namespace gs::msgpack {

static constinit ProcessWide<MessagePack> globalFacade;

MessagePack::MessagePack() : registry(std::make_shared<TemplateRegistry>(nullptr)) {}

// The new registry shares ownership of the other one, which therefore outlives the MessagePack it
// came from if need be.
MessagePack::MessagePack(MessagePack &other) : registry(std::make_shared<TemplateRegistry>(other.registry)) {}

MessagePack &MessagePack::globalMessagePack() { return globalFacade.Get(); }

void MessagePack::registerType(const DataType &type) { registry->registerType(type); }

void MessagePack::registerTemplate(const DataType &type, std::shared_ptr<const Template<>> tmpl) {
    registry->registerTemplate(type, std::move(tmpl));
}

bool MessagePack::unregister(const DataType &type) { return registry->unregister(type); }

void MessagePack::unregister() { registry->unregister(); }

const Template<> &MessagePack::lookup(const DataType &type) { return registry->lookup(type); }

void MessagePack::writeFrom(Packer &packer, const Slot &value, const Template<> *tmpl) {
    // Only without a given template does a missing value become nil here. A given one receives the
    // missing value and decides itself.
    if (!tmpl && value.IsMissing())
        packer.writeNil();
    else
        templateFor(value, tmpl).writeUntyped(packer, value, false);
}

void MessagePack::readInto(Unpacker &unpacker, const Slot &to, const Template<> *tmpl) {
    templateFor(to, tmpl).readUntyped(unpacker, to, false);
}

const Template<> &MessagePack::templateFor(const Slot &slot, const Template<> *given) {
    // A missing value has no run-time type to ask for, so the slot's declared type is looked up
    // instead.
    return given ? *given : lookup(slot.IsMissing() ? slot.type : slot.RunTimeType());
}

}
