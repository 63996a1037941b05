#include "game/core/sound_catalogue.h"

namespace {

class ClipNamer : public FieldVisitor {
    void Visit(const char* name, void* value, const ValueKind& kind) override {
        if (&kind != &KindOf<AudioClip>()) return;
        auto& clip = *static_cast<AudioClip*>(value);
        if (clip.IsNone()) clip = name;
    }
};

}   // namespace

void SoundCatalogue::Created() {
    ClipNamer namer;
    VisitAuthored(namer);
}
