#include "GameServices/xform/JXformCalculation.h"

#include "Foundation/Culture.h"
#include "GameServices/xform/JXformLayout.h"
#include "GameServices/xform/JXformPacker.h"
#include "GameServices/xform/JXformUnpacker.h"

namespace gs::xform {

namespace {

struct Node;

// One change inside a container.
struct Op {
    JXformOpType opType;
    // The key in an object, the index in an array.
    std::string key;
    int32_t index = 0;
    // The packed values; empty if the operation has none.
    Bytes value;
    Bytes oldValue;
    std::unique_ptr<Node> child;
};

// The changes to one container, in the order in which they are written.
struct Node {
    // The number of bytes that output() writes.
    size_t getLength() const {
        if (!ops.empty() && length == 0) {
            length = (isObject ? objectAdjustment : arrayAdjustment).lengthOf(adjustment);
            for (const Op &op : ops) {
                length += isObject ? keyLength.lengthOf(int32_t(op.key.size())) + op.key.size()
                                   : arrayIndex.lengthOf(op.index);
                length += op.value.size() + op.oldValue.size() + (op.child ? op.child->getLength() : 0);
            }
        }
        return length;
    }

    void output(JXformPacker &xform) const {
        xform.writeNodeHeader(isObject, adjustment);
        for (const Op &op : ops) {
            if (isObject)
                xform.writeObjectOpcode(&op == &ops.back(), op.opType, op.key);
            else
                xform.writeArrayOpcode(&op == &ops.back(), op.opType, op.index);
            if (op.child)
                op.child->output(xform);
            xform.append(op.value);
            xform.append(op.oldValue);
        }
    }

    bool isObject;
    int32_t adjustment = 0;
    std::vector<Op> ops;
    mutable size_t length = 0;
};

// Finds the changes that turn one document into another. Each comparison leaves both readers after the compared values.
class Calculation {
public:
    Calculation(JXformUnpacker &a, JXformUnpacker &b, const JXform::Options &options) : a(a), b(b), options(options) {}

    Node compareObjects() {
        Node node{.isObject = true};
        int32_t leftInA = a.readMapBegin();
        int32_t leftInB = b.readMapBegin();
        node.adjustment = leftInB - leftInA;
        std::optional<std::string> aKey = JXform::readKey(a, leftInA--);
        std::optional<std::string> bKey = JXform::readKey(b, leftInB--);
        while (aKey || bKey) {
            // Different keys that compare as equal are still two keys.
            const int order = aKey == bKey ? 0 : JXform::compareKeys(aKey, bKey) > 0 ? 1 : -1;
            if (order > 0)
                addField(node, {.opType = SET, .key = *bKey, .value = capture(b), .oldValue = noOldValue()});
            else if (order < 0)
                addField(node, {.opType = DELETE, .key = *aKey, .oldValue = takeOldValue()});
            else if (Op op{.key = *aKey}; compareValues(op))
                addField(node, std::move(op));
            if (order <= 0)
                aKey = JXform::readKey(a, leftInA--);
            if (order >= 0)
                bKey = JXform::readKey(b, leftInB--);
        }
        a.readMapEnd(true);
        b.readMapEnd(true);
        return node;
    }

    // Reads a value again, without counting it into the fingerprint a second time.
    Bytes captureAgain(JXformUnpacker &reader, size_t position) {
        reader.setPosition(position, 1);
        reader.enableFingerprinting(false);
        Bytes value = capture(reader);
        reader.enableFingerprinting(true);
        return value;
    }

private:
    using enum JXformOpType;

    static void addField(Node &node, Op op) {
        if (!node.ops.empty() && CompareCulture(node.ops.back().key, op.key) >= 0)
            throw JXform::CalculateException("The key " + op.key + " is repeated or out of order");
        node.ops.push_back(std::move(op));
    }

    Node compareArrays() {
        Node node{.isObject = false};
        const int32_t oldLength = a.readArrayBegin();
        const int32_t newLength = b.readArrayBegin();
        node.adjustment = newLength - oldLength;
        for (int32_t index = 0; index < std::min(oldLength, newLength); ++index)
            if (Op op{.index = index}; compareValues(op))
                node.ops.push_back(std::move(op));
        if (newLength < oldLength)
            node.ops.insert(node.ops.begin(), truncation(newLength, oldLength - newLength));
        else if (newLength > oldLength)
            node.ops.push_back(appendix(oldLength, newLength - oldLength));
        a.readArrayEnd();
        b.readArrayEnd(true);
        return node;
    }

    Op truncation(int32_t newLength, int32_t removed) {
        Op op{.opType = TRUNCATE, .index = newLength};
        if (options.recordOriginalValues) {
            fieldPacker.writeArrayBegin(removed);
            op.oldValue = captureMany(a, removed);
        }
        return op;
    }

    Op appendix(int32_t oldLength, int32_t added) {
        Op op{.opType = APPEND, .index = added, .value = captureMany(b, added)};
        if (options.recordOriginalValues) {
            fieldPacker.write(oldLength);
            op.oldValue = fieldPacker.takeBytes();
        }
        return op;
    }

    // Returns whether the next values differ. If so, writes the difference into the operation.
    bool compareValues(Op &op) {
        const size_t posA = a.getPosition();
        const size_t posB = b.getPosition();
        const msgpack::ValueType type = a.getNextType();
        if (type == b.getNextType() && type == msgpack::ValueType::ARRAY)
            return useNestedOrReplacement(op, compareArrays(), posA, posB);
        if (type == b.getNextType() && type == msgpack::ValueType::MAP)
            return useNestedOrReplacement(op, compareObjects(), posA, posB);
        op.opType = SET;
        op.value = capture(b);
        Bytes before = capture(a);
        if (JXform::arrayEquals(before, op.value))
            return false;
        if (options.recordOriginalValues)
            op.oldValue = std::move(before);
        return true;
    }

    bool useNestedOrReplacement(Op &op, Node nested, size_t posA, size_t posB) {
        if (nested.ops.empty())
            return false;
        if (options.unoptimized || nested.getLength() < b.getPosition() - posB) {
            op.opType = RECUR;
            op.child = std::make_unique<Node>(std::move(nested));
        } else {
            op.opType = SET;
            op.oldValue = options.recordOriginalValues ? captureAgain(a, posA) : Bytes();
            op.value = captureAgain(b, posB);
        }
        return true;
    }

    Bytes takeOldValue() {
        if (options.recordOriginalValues)
            return capture(a);
        a.skip();
        return {};
    }
    Bytes noOldValue() const { return options.recordOriginalValues ? Bytes{msgpack::head::nil} : Bytes(); }

    Bytes capture(JXformUnpacker &reader) { return captureMany(reader, 1); }
    Bytes captureMany(JXformUnpacker &reader, int32_t count) {
        for (; count > 0; --count)
            fieldPacker.appendFrom(reader);
        return fieldPacker.takeBytes();
    }

    JXformUnpacker &a;
    JXformUnpacker &b;
    const JXform::Options options;
    JXformBufferPacker fieldPacker;
};

}

Bytes CalculateTransform(JXformUnpacker &a, JXformUnpacker &b, const JXform::Options &options) {
    const size_t start = b.getPosition();
    Calculation calculation(a, b, options);
    const Node root = calculation.compareObjects();
    if (root.ops.empty())
        return {};
    const bool isReplacement = !options.unoptimized && root.getLength() >= b.getPosition() - start;

    // The transform's fingerprint covers only its body. It is put into the header once the body is written.
    JXformBufferPacker xform(options.computeXformFP);
    xform.enableFingerprinting(false);
    xform.writeHeader({options.computeXformFP ? 0 : JXformHeader::ABSENT, a.getFingerprintLong(),
                       b.getFingerprintLong(), isReplacement, options.recordOriginalValues, options.unoptimized});
    xform.enableFingerprinting(true);
    if (isReplacement)
        xform.append(calculation.captureAgain(b, start));
    else
        root.output(xform);
    Bytes data = xform.takeBytes();
    if (options.computeXformFP)
        JXform::putLong(xform.getFingerprintLong(), data, 8);
    return data;
}

}
