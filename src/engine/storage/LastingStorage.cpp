#include "engine/storage/LastingStorage.h"

void AskForLastingStorage() {}
