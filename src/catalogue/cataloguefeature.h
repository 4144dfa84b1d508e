#pragma once

class RecordLists;

void addCatalogueFeature(RecordLists &lists);
