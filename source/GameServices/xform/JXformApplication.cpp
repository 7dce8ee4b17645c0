#include "GameServices/xform/JXformApplication.h"

#include "Foundation/Culture.h"
#include "Foundation/Format.h"
#include "GameServices/xform/JXform.h"

namespace gs::xform {

namespace {

// Copies a document, and makes the transform's changes in the copy. The `path` parameters are only for error messages.
class Application {
public:
    Application(JXformUnpacker &base, JXformUnpacker &xform, JXformPacker &output, bool hasOldValues)
        : base(base), xform(xform), output(output), hasOldValues(hasOldValues) {}

    void applyObject(const std::string &path) {
        const JXformNodeHeader node = xform.readNodeHeader();
        if (!node.isObject)
            fail("Non-object JXform node: {0}", path);
        const int32_t count = base.readMapBegin();
        output.writeMapBegin(count + node.sizeAdjustment);
        JXformObjectOpcode op = xform.readObjectOpcode();
        for (int32_t index = 0; index < count; ++index)
            applyToField(path, base.readStringView(), op);
        while (op.opType == SET)
            addField(op);
        if (op.opType != NONE)
            fail("Non-matching {0} field {1}/{2}", op.opType, path, op.key);
        base.readMapEnd(true);
        checkAdjustment(path);
        output.writeMapEnd();
    }

private:
    using enum JXformOpType;

    void applyToField(const std::string &path, std::string_view key, JXformObjectOpcode &op) {
        while (op.opType != NONE && op.key != key && CompareCulture(op.key, key) < 0) {
            if (op.opType != SET)
                fail("Non-matching {0} field {1}/{2}", op.opType, path, op.key);
            addField(op);
        }
        if (op.opType == NONE || op.key != key) {
            output.write(key);
            return output.appendFrom(base);
        }
        if (op.opType != DELETE)
            output.write(key);
        if (op.opType == DELETE)
            base.skip();
        else
            change("Field", path, op.key, op.opType);
        advance(op);
    }

    void addField(JXformObjectOpcode &op) {
        output.write(op.key);
        output.appendFrom(xform);
        advance(op);
    }

    void applyArray(const std::string &path) {
        const JXformNodeHeader node = xform.readNodeHeader();
        if (node.isObject)
            fail("Non-array JXform node: {0}", path);
        int32_t kept = base.readArrayBegin();
        output.writeArrayBegin(kept + node.sizeAdjustment);
        JXformArrayOpcode op = xform.readArrayOpcode();
        if (op.opType == TRUNCATE) {
            kept = op.key;
            advance(op);
        }
        for (int32_t index = 0; index < kept; ++index) {
            if (op.opType == APPEND || op.opType == NONE || op.key != index) {
                output.appendFrom(base);
            } else {
                change("Element", path, std::to_string(index), op.opType);
                advance(op);
            }
        }
        base.readArrayEnd();
        if (op.opType == APPEND) {
            for (int32_t count = op.key; count > 0; --count)
                output.appendFrom(xform);
            advance(op);
        }
        if (op.opType != NONE)
            fail("Non-matching {0} element {1}/{2}", op.opType, path, op.key);
        checkAdjustment(path);
        output.writeArrayEnd();
    }

    // Changes a field or an element: SET replaces its value, and RECUR changes parts of the value.
    void change(const char *noun, const std::string &path, const std::string &key, JXformOpType type) {
        if (type == SET) {
            base.skip();
            return output.appendFrom(xform);
        }
        if (type != RECUR)
            fail("{0} {1}/{2} illegal op: {3}", noun, path, key, type);
        const msgpack::ValueType found = base.getNextType();
        if (found == msgpack::ValueType::ARRAY)
            applyArray(path + "/" + key);
        else if (found == msgpack::ValueType::MAP)
            applyObject(path + "/" + key);
        else
            fail("{0} {1}/{2}, type {3}, illegal RECUR", noun, path, key, found);
    }

    template <typename Key>
    void advance(JXformOpcode<Key> &op) {
        if (hasOldValues && op.opType != JXformOpType::RECUR)
            xform.skip();
        if (op.isEnd)
            op = {};
        else if constexpr (std::is_same_v<Key, std::string>)
            op = xform.readObjectOpcode();
        else
            op = xform.readArrayOpcode();
    }

    // Checks that there aren't more values than announced, which would break the document, too. The packer itself
    // notices only missing values.
    void checkAdjustment(const std::string &path) const {
        if (output.missingCount() < 0)
            fail("Non-matching size adjustment: {0}", path);
    }

    template <typename... Arguments>
    [[noreturn]] static void fail(std::string_view format, const Arguments &...arguments) {
        throw JXform::TransformException(Format(format, arguments...));
    }

    JXformUnpacker &base;
    JXformUnpacker &xform;
    JXformPacker &output;
    const bool hasOldValues;
};

}

void ApplyTransform(JXformUnpacker &base, JXformUnpacker &xform, JXformPacker &output) {
    const JXformHeader header = xform.readHeader();
    if (header.isReplacement())
        output.appendFrom(xform);
    else
        Application(base, xform, output, header.hasOriginalValues()).applyObject("");
}

}
