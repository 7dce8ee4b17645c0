#include "GameServices/msgpack/Unconverter.h"

namespace gs::msgpack {

void Unconverter::resetResult() {
    result = nullptr;
    resultValid = false;
}

Packer &Unconverter::write(const Value &value) {
    stack.checkCount();
    if (values.empty()) {
        result = value;
        resultValid = true;
    } else {
        values.back().Add(value);
        stack.reduceCount();
    }
    return *this;
}

Packer &Unconverter::writeArrayBegin(int32_t size) {
    stack.checkCount();
    stack.pushArray(size);
    values.emplace_back();
    return *this;
}

Packer &Unconverter::writeArrayEnd(bool check) { return write(Value(takeValues(ContainerStack::TYPE_ARRAY, check))); }

Packer &Unconverter::writeMapBegin(int32_t size) {
    stack.checkCount();
    stack.pushMap(size);
    values.emplace_back();
    return *this;
}

Packer &Unconverter::writeMapEnd(bool check) {
    const List pairs = takeValues(ContainerStack::TYPE_MAP, check);
    const Dictionary dictionary;
    for (size_t i = 0; i < pairs.Count(); i += 2) {
        if (pairs[i].IsNull())
            throw ArgumentMissingError("key");
        dictionary.Add(pairs[i].AsText(), std::move(pairs[i + 1]));
    }
    return write(Value(dictionary));
}

List Unconverter::takeValues(ContainerStack::Type type, bool check) {
    endContainer(type, check);
    const List taken = std::move(values.back());
    values.pop_back();
    return taken;
}

}
