/*
 * On creation, walks the component's properties with a visitor that handles only audio clips and
 * leaves those already set alone.
 */
#include "game/core/sound_catalogue.h"

namespace {

class ClipNamer : public FieldVisitor {
    void Visit(const char* name, void* value, const ValueType& kind) override {
        if (&kind != &ValueTypeOf<AudioClip>()) return;
        auto& clip = *static_cast<AudioClip*>(value);
        if (clip.IsEmpty()) clip = name;
    }
};

}   // namespace

void SoundCatalogue::OnCreate() {
    ClipNamer namer;
    VisitProperties(namer);
}
