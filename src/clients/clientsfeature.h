#pragma once

class RecordLists;

void addClientsFeature(RecordLists &lists);
