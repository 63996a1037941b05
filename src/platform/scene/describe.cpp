#include "platform/scene/describe.h"

#include "platform/scene/component.h"

namespace engine {

namespace {

class FieldTable : public FieldVisitor {
public:
    std::string text;

private:
    void Visit(const char* name, void* value, const ValueKind& kind) override {
        std::string line = "    " + std::string(name);
        line.resize(std::max(line.size() + 1, size_t(24)), ' ');
        line += kind.show(value);
        line.resize(std::max(line.size() + 2, size_t(44)), ' ');
        text += line + kind.describe() + "\n";
    }
};

std::string Names(const char* title, const std::vector<std::string_view>& names) {
    std::string line;
    for (std::string_view name : names) line.append(line.empty() ? title : ", ").append(name);
    return line.empty() ? line : "    " + line + "\n";
}

}   // namespace

std::string DescribeComponents(std::string_view part) {
    std::string text;
    for (const ComponentClass* kind : ComponentClass::All()) {
        if (kind->name.find(part) == std::string::npos) continue;
        std::unique_ptr<Component> component = kind->make();
        FieldTable fields;
        component->VisitAuthored(fields);
        std::vector<std::string_view> called, awaited;
        component->ListCalled(called);
        component->ListAwaited(awaited);
        text += kind->name + "\n" + fields.text + Names("can be called: ", called) + Names("waits for: ", awaited);
    }
    return text;
}

}   // namespace engine
