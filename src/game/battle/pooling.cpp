#include "game/battle/pooling.h"

#include "game/battle/player/flare.h"
#include "game/battle/pooled.h"
#include "game/battle/projectiles/bullet.h"
#include "game/battle/projectiles/stray_shot.h"
#include "platform/base/log.h"
#include "platform/io/resources.h"

COMPONENT(Pooling)

namespace {

// Above the screen, where nothing is seen or touched.
constexpr Vec2 aboveScreen{0, 15};

Node* FirstWaiting(const Node& home) {
    for (size_t index = 0; index < home.ChildCount(); ++index) {
        if (!home.Child(index)->IsDoomed()) return home.Child(index);
    }
    return nullptr;
}

int CountWaiting(const Node& home) {
    int count = 0;
    for (size_t index = 0; index < home.ChildCount(); ++index) count += !home.Child(index)->IsDoomed();
    return count;
}

}   // namespace

Pooling& Pooling::Instance() {
    if (!instance) Node::Make("Pooling")->Add<Pooling>();
    return *instance;
}

void Pooling::Created() {
    instance = this;
    GetNode()->SetPosition(aboveScreen);
}

// Taking

Pooling::Shelf* Pooling::FindShelf(std::string_view name, std::string_view folder) {
    std::string path = "Prefabs/" + std::string(folder) + std::string(name), key = FoldCase(path);
    auto found = shelves.find(key);
    if (found != shelves.end()) return &found->second;
    const Template* made = Template::Load(path);
    if (!made) return nullptr;
    std::string last = path.substr(path.rfind('/') + 1);
    Node* home = Node::Make(last, GetNode());
    home->SetActive(false);
    bool isBullet = key.starts_with("prefabs/bullets/"), isFlare = key.starts_with("prefabs/flares/");
    bool isEffect = key.starts_with("prefabs/effects/");
    return &shelves.emplace(key, Shelf{made, home, isBullet || isFlare, isBullet || isEffect}).first->second;
}

Node* Pooling::Make(const Shelf& shelf, const std::function<void(Node&)>& prepare) {
    Node* object = shelf.made->Copy(shelf.home);
    object->name = shelf.home->name;
    if (shelf.canStray) object->Add<StrayShot>();
    auto* pooled = object->Add<Pooled>();
    pooled->home = shelf.home;
    pooled->goesHomeWhenOff = shelf.returnsWhenOff;
    object->CreateParts();
    if (prepare) prepare(*object);
    object->SetActive(false);
    pooled->Remember(object, 0);
    return object;
}

// It is still off, so that it can be placed before it is seen or touched.
Node* Pooling::Take(std::string_view name, std::string_view folder) {
    Shelf* shelf = FindShelf(name, folder);
    if (!shelf) return nullptr;
    Node* object = FirstWaiting(*shelf->home);
    if (!object) object = Make(*shelf);
    auto* pooled = object->Get<Pooled>();
    pooled->waiting = false;
    object->SetParent(nullptr, Node::Keep::Local);
    object->SetPlace(aboveScreen);
    object->SetTurn(pooled->parts.front().turn);
    object->SetScale(pooled->parts.front().scale);
    object->BeginUse();
    return object;
}

Node* Pooling::SpawnObject(std::string_view name, bool isEnable, std::string_view folder) {
    Node* object = Take(name, folder);
    if (object) object->SetActive(isEnable);
    return object;
}

Node* Pooling::SpawnObject(std::string_view name, Vec2 position, float rotation, bool isEnable,
                           std::string_view folder) {
    Node* object = Take(name, folder);
    if (!object) return nullptr;
    object->SetPlace(position);
    object->SetTurn(rotation);
    object->SetActive(isEnable);
    return object;
}

template <class Type>
Type* Pooling::SpawnShot(std::string_view name, std::string_view folder) {
    Node* object = SpawnObject(name, true, folder);
    Type* shot = object ? object->Get<Type>() : nullptr;
    if (object && !shot) {
        LogFault("Prefabs/" + std::string(folder) + std::string(name) + " is no shot of the kind asked for");
        ReturnObject(object);
    }
    return shot;
}

Bullet* Pooling::SpawnBullet(std::string_view name, std::string_view extraFolder) {
    return SpawnShot<Bullet>(name, "Bullets/" + std::string(extraFolder));
}

Flare* Pooling::SpawnFlare(std::string_view name) { return SpawnShot<Flare>(name, "Flares/"); }

// Giving back

void Pooling::ReturnObject(Node* object, float delayTime) {
    if (!object) return;
    if (delayTime > 0) {
        Start(ReturnLater(object, delayTime));
    } else if (auto* pooled = object->Get<Pooled>()) {
        pooled->GoHome();
    } else {
        object->Destroy();   // it wasn't taken from here
    }
}

void Pooling::ReturnBullet(Bullet* bullet, float delayTime) {
    if (bullet) ReturnObject(bullet->GetNode(), delayTime);
}

void Pooling::ReturnFlare(Flare* flare, float delayTime) {
    if (flare) ReturnObject(flare->GetNode(), delayTime);
}

Routine Pooling::ReturnLater(Ref<Node> object, float delayTime) {
    co_await RealSeconds(delayTime);
    ReturnObject(object);
}

void Pooling::LateFrame() {
    for (Pooled* pooled : std::exchange(switchedOff, {})) {
        if (pooled && !pooled->GetNode()->IsActive()) pooled->GoHome();
    }
}

// Keeping ready

int Pooling::ObjectCount(std::string_view name) const {
    int count = 0;
    for (const auto& [path, shelf] : shelves) {
        if (FoldCase(shelf.home->name) == FoldCase(name)) count += CountWaiting(*shelf.home);
    }
    return count;
}

void Pooling::ReleseObject(std::string_view name, int count) {
    if (count >= ObjectCount(name)) return;
    for (const auto& [path, shelf] : shelves) {
        if (FoldCase(shelf.home->name) != FoldCase(name)) continue;
        for (size_t index = shelf.home->ChildCount(); index-- > 0 && count > 0;) {
            Node* object = shelf.home->Child(index);
            if (object->IsDoomed()) continue;
            object->Destroy();
            --count;
        }
    }
}

void Pooling::Provide(std::string_view name, std::string_view folder, int count,
                      const std::function<void(Node&)>& prepare) {
    Shelf* shelf = FindShelf(name, folder);
    if (!shelf) return;
    int missing = count - CountWaiting(*shelf->home);
    for (int made = 0; made < missing; ++made) Make(*shelf, prepare);
    if (missing < 0) ReleseObject(name, -missing);
}
