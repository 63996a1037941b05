#include "game/services/online/sync_data_manager.h"

COMPONENT(SyncDataManager)
