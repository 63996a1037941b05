/*
 * Builds a plain-text listing of component classes by creating a temporary instance of each match
 * and asking it about itself. FieldTable receives the properties through the visitor interface and
 * turns them into aligned rows, and FormatNames adds the method and event lists.
 */
#include "platform/scene/describe.h"

#include "platform/scene/component.h"

namespace engine {

namespace {

class FieldTable : public FieldVisitor {
public:
    std::string text;

private:
    void Visit(const char* name, void* value, const ValueType& type) override {
        std::string line = "    " + std::string(name);
        // Pads to column 24, but adds at least one space, so a long name pushes its value right
        // instead of touching it.
        line.resize(std::max(line.size() + 1, size_t(24)), ' ');
        line += type.show(value);
        line.resize(std::max(line.size() + 2, size_t(44)), ' ');
        text += line + type.describe() + "\n";
    }
};

std::string FormatNames(const char* title, const std::vector<std::string_view>& names) {
    std::string line;
    for (std::string_view name : names) line.append(line.empty() ? title : ", ").append(name);
    return line.empty() ? line : "    " + line + "\n";
}

}   // namespace

std::string DescribeComponents(std::string_view filter) {
    std::string text;
    for (const ComponentClass* componentClass : ComponentClass::All()) {
        if (componentClass->name.find(filter) == std::string::npos) continue;
        // The instance is fresh and on no node, so the values shown are the defaults.
        std::unique_ptr<Component> component = componentClass->create();
        FieldTable fields;
        component->VisitProperties(fields);
        std::vector<std::string_view> methods, requiredEvents;
        component->ListMethods(methods);
        component->ListRequiredEvents(requiredEvents);
        text += componentClass->name + "\n" + fields.text + FormatNames("methods: ", methods) +
                FormatNames("required events: ", requiredEvents);
    }
    return text;
}

}   // namespace engine
